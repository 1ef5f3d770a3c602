// What a player could not read or press on the screen on show. Runs in the page.

interface Box {
  left: number;
  top: number;
  right: number;
  bottom: number;
}

/** `allowed`: a selector of what may be cut off or small, since it is. */
export function layoutFaults(allowed: { cut: string; small: string }): string[] {
  /** Pixels that letters and slanted edges may reach over, and a thumb's width. */
  const SLACK = 3;
  const THUMB = 44;
  const faults = new Set<string>();
  const window: Box = { left: 0, top: 0, right: innerWidth, bottom: innerHeight };
  const all = document.createElement('style');
  // Points tell what is painted, not what is pressed. A toast lies over things for a moment only.
  all.textContent = '* { pointer-events: auto !important; } .ui-toasts { display: none !important; }';
  // Whoever reads a dialog doesn't read what lies behind it.
  const open = [...document.querySelectorAll('.ui-veil.on, #introp')].at(-1) ?? document.body;
  const scrolls = document.documentElement.scrollHeight > innerHeight + SLACK;
  const say = (element: Element): string => {
    const id = element.closest('[id]');
    const text = (element.textContent || element.getAttribute('aria-label') || '').trim().replace(/\s+/g, ' ').slice(0, 40);
    return `"${text}" (#${id?.id} ${element.className || element.localName})`;
  };
  const seen = (element: Element): boolean => element.checkVisibility({ opacityProperty: true, visibilityProperty: true });
  const meet = (a: Box, b: Box): Box => ({
    left: Math.max(a.left, b.left), top: Math.max(a.top, b.top), right: Math.min(a.right, b.right), bottom: Math.min(a.bottom, b.bottom),
  });
  const width = (box: Box): number => box.right - box.left;
  const height = (box: Box): number => box.bottom - box.top;

  /** What is left of a box in all that clips it; where one can scroll there, nothing is lost. */
  const clip = (element: Element, box: Box): { left: Box; lost: boolean } => {
    const { left: x, top, right, bottom } = box;
    let left: Box = { left: x, top, right, bottom };
    const free = { x: false, y: scrolls };
    let lost = false;
    for (let at: Element | null = element; at && at !== document.documentElement; at = at.parentElement) {
      const { overflowX, overflowY, position } = getComputedStyle(at);
      if (overflowX !== 'visible' || overflowY !== 'visible') {
        const edge = at.getBoundingClientRect();
        const next = meet(left, edge);
        // Strips are pushed along; what scrolls down doesn't scroll aside.
        if (/auto|scroll/.test(overflowX) && at.scrollHeight <= at.clientHeight + SLACK) free.x = true;
        if (/auto|scroll/.test(overflowY)) free.y = true;
        if (!free.x && (left.left < edge.left - SLACK || left.right > edge.right + SLACK)) lost = true;
        if (!free.y && (left.top < edge.top - SLACK || left.bottom > edge.bottom + SLACK)) lost = true;
        left = next;
      }
      if (position === 'fixed') break;
    }
    const next = meet(left, window);
    if (!free.x && (left.left < -SLACK || left.right > innerWidth + SLACK)) lost = true;
    if (!free.y && (left.top < -SLACK || left.bottom > innerHeight + SLACK)) lost = true;
    return { left: next, lost };
  };

  document.head.append(all);
  const onTop = (element: Element, box: Box): boolean => {
    const [x, y] = [(box.left + box.right) / 2, (box.top + box.bottom) / 2];
    const top = document.elementFromPoint(x, y);
    return top !== null && (element.contains(top) || top.contains(element));
  };
  /** Whether something opaque lies over it. */
  const covered = (element: Element, x: number, y: number): boolean => {
    for (const over of document.elementsFromPoint(x, y)) {
      if (over === element || element.contains(over) || over.contains(element)) return false;
      const { backgroundColor, backgroundImage, opacity } = getComputedStyle(over);
      const alpha = /rgba\(.*, ([\d.]+)\)/.exec(backgroundColor)?.[1] ?? '1';
      if (Number(opacity) > 0.9 && (Number(alpha) > 0.7 || (backgroundImage.includes('url') && over.localName !== 'i'))) return true;
      if (over.localName === 'img' || over.localName === 'canvas') return true;
    }
    return true;
  };

  /** What it scrolls with: whatever doesn't may lie over it for a while. */
  const scroller = (element: Element): Element | null => {
    for (let at: Element | null = element; at; at = at.parentElement) {
      const { overflowY, position } = getComputedStyle(at);
      if (position === 'sticky') return null;
      if (/auto|scroll/.test(overflowY) && at.scrollHeight > at.clientHeight + SLACK) return at;
      if (position === 'fixed') return null;
    }
    return scrolls ? document.documentElement : null;
  };

  // Texts: none cut off, none outside, none over another.
  const texts: { element: Element; box: Box }[] = [];
  const walker = document.createTreeWalker(open, NodeFilter.SHOW_TEXT);
  while (walker.nextNode()) {
    const node = walker.currentNode as Text;
    const element = node.parentElement!;
    if (!node.data.trim() || element.closest('script, style, option, .ui-sign, [hidden]') || !seen(element)) continue;
    const range = document.createRange();
    range.selectNodeContents(node);
    for (const rect of range.getClientRects()) {
      if (rect.width < 2 || rect.height < 2) continue;
      // Letters are less high than their line.
      const air = rect.height * 0.2;
      const { left, lost } = clip(element, { left: rect.left, right: rect.right, top: rect.top + air, bottom: rect.bottom - air });
      const inSight = width(left) > 1 && height(left) > 1;
      // What is hidden whole is meant to be, but not what lies beside the window.
      const beside = lost && (rect.right < 0 || rect.left > innerWidth || rect.bottom < 0 || rect.top > innerHeight);
      if (!inSight && !beside) continue;
      if (inSight && covered(element, (left.left + left.right) / 2, (left.top + left.bottom) / 2)) continue;
      const plate = element.closest('.ui-btn, .tu')?.getBoundingClientRect() ?? rect;
      const leaves = rect.left < plate.left - SLACK || rect.right > plate.right + SLACK;
      if ((lost || leaves) && !element.closest(allowed.cut)) faults.add(`cut off: ${say(element)}`);
      if (inSight) texts.push({ element, box: left });
    }
  }
  for (const [index, one] of texts.entries()) {
    for (const other of texts.slice(index + 1)) {
      const both = meet(one.box, other.box);
      if (width(both) < SLACK || height(both) < SLACK || one.element === other.element || scroller(one.element) !== scroller(other.element)) continue;
      const [x, y] = [(both.left + both.right) / 2, (both.top + both.bottom) / 2];
      if (covered(one.element, x, y) || covered(other.element, x, y)) continue;
      faults.add(`one over the other: ${say(one.element)} and ${say(other.element)}`);
    }
  }
  all.remove();

  // Controls: none over another, all large enough for a thumb.
  const controls = [...open.querySelectorAll<HTMLElement>('button, a[href], input, select, textarea, [role=button]')]
    .filter((control) => seen(control) && !control.closest('[aria-hidden=true], [inert]'))
    .map((control) => ({ control, box: clip(control, control.getBoundingClientRect()).left }))
    .filter(({ control, box }) => width(box) > 1 && height(box) > 1 && onTop(control, box));
  for (const [index, one] of controls.entries()) {
    for (const other of controls.slice(index + 1)) {
      const both = meet(one.box, other.box);
      if (width(both) < 2 * SLACK || height(both) < 2 * SLACK || one.control.contains(other.control) || other.control.contains(one.control)) continue;
      if (scroller(one.control) !== scroller(other.control)) continue;
      faults.add(`one over the other: ${say(one.control)} and ${say(other.control)}`);
    }
  }
  if (navigator.maxTouchPoints > 0) {
    for (const { control, box: inSight } of controls) {
      const box = control.getBoundingClientRect();
      // What scrolls into sight is pressed then.
      if (control.closest(allowed.small) || control.matches(':disabled') || height(inSight) < box.height - SLACK) continue;
      const hits = (x: number, y: number): boolean => {
        const at = document.elementFromPoint(x, y);
        return at !== null && (control.contains(at) || at.querySelector('input, select') === control || scroller(at) !== scroller(control));
      };
      const [x, y] = [(box.left + box.right) / 2, (box.top + box.bottom) / 2];
      /** Pixels of the control from its middle on, that way. */
      const reach = (dx: number, dy: number): number => {
        let far = 0;
        while (far < THUMB && hits(x + dx * (far + 1), y + dy * (far + 1))) far += 1;
        return far;
      };
      const wide = box.width >= THUMB - 1 || reach(-1, 0) + reach(1, 0) >= THUMB - 2;
      const high = box.height >= THUMB - 1 || reach(0, -1) + reach(0, 1) >= THUMB - 2;
      if (!wide || !high) faults.add(`small: ${say(control)} ${Math.round(box.width)} × ${Math.round(box.height)}`);
    }
  }
  return [...faults];
}
