// Changes what stands in an element only where it differs: a table is painted every two seconds, and what is painted anew
// loses its focus, its selection and its movement.

export function write(element: HTMLElement, text: string): void {
  if (element.textContent !== text) element.textContent = text;
}

export function mark(element: Element, marks: Record<string, boolean>): void {
  for (const [name, on] of Object.entries(marks)) element.classList.toggle(name, on);
}
