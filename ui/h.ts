// Builds elements by code. Text stays text: nothing here reads markup.

type Handler<Name extends keyof HTMLElementEventMap> = (event: HTMLElementEventMap[Name]) => void;
type Props = {
  [key: string]: unknown;
  class?: string;
  /** Custom properties and styles by their CSS name. */
  style?: Record<string, string | number>;
  on?: { [Name in keyof HTMLElementEventMap]?: Handler<Name> };
};
export type Child = Node | string | number | null | undefined | false | readonly Child[];

/** `h('button', { class: 'ui-btn', on: { click } }, 'Race')`; an attribute of true stands bare, but for `aria-…`; null and false leave it out. */
export function h<Tag extends keyof HTMLElementTagNameMap>(
  tag: Tag,
  props?: Props | null,
  ...children: Child[]
): HTMLElementTagNameMap[Tag] {
  const element = document.createElement(tag);
  for (const [name, value] of Object.entries(props ?? {})) {
    if (value == null || value === false) continue;
    if (name === 'on') {
      for (const [type, handler] of Object.entries(value)) element.addEventListener(type, handler as EventListener);
    } else if (name === 'style') {
      for (const [property, worth] of Object.entries(value)) element.style.setProperty(property, String(worth));
    } else {
      element.setAttribute(name, value === true && !name.startsWith('aria-') ? '' : String(value));
    }
  }
  element.append(...nodes(children));
  return element;
}

/** Puts new children in place of all old ones. */
export function fill(element: Element, ...children: Child[]): void {
  element.replaceChildren(...nodes(children));
}

function nodes(children: readonly Child[]): (Node | string)[] {
  return children.flatMap((child) => {
    if (child == null || child === false) return [];
    if (Array.isArray(child)) return nodes(child);
    return [typeof child === 'number' ? String(child) : (child as Node | string)];
  });
}
