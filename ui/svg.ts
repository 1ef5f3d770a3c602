// Builds drawings by code, as h() builds elements.

export type Attributes = Record<string, string | number | null>;

export function svg(tag: string, attributes: Attributes | null, ...children: (Node | string)[]): SVGElement {
  // Without the SVG namespace the browser would make an unknown HTML element and paint nothing.
  const element = document.createElementNS('http://www.w3.org/2000/svg', tag);
  for (const [name, value] of Object.entries(attributes ?? {})) {
    // Only null leaves an attribute out; 0 and empty text are written.
    if (value !== null) element.setAttribute(name, String(value));
  }
  element.append(...children);
  return element;
}
