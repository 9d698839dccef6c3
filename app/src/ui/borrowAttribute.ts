/**
 * Sets or removes an attribute for a while. The returned function restores the old value, unless
 * somebody else has changed the attribute since.
 */
export function borrowAttribute(element: Element, name: string, value: string | null): () => void {
  const former = element.getAttribute(name);
  put(element, name, value);
  return () => {
    if (element.getAttribute(name) === value) put(element, name, former);
  };
}

function put(element: Element, name: string, value: string | null) {
  if (value === null) element.removeAttribute(name);
  else element.setAttribute(name, value);
}
