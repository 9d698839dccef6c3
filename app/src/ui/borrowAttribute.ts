/**
 * Sets an attribute for a while, or takes it away. The answered function gives the former value
 * back, unless the element's owner has changed it since.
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
