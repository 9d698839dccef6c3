/** Adds a script of another site to the page, once. If it doesn't load, the next call tries again. */
export function loadScript(address: string): HTMLScriptElement {
  const there = document.querySelector<HTMLScriptElement>(`script[src="${address}"]`);
  if (there) return there;
  const script = document.createElement('script');
  script.src = address;
  script.async = true;
  script.addEventListener('error', () => script.remove());
  document.body.append(script);
  return script;
}
