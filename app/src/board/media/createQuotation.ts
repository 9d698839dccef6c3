/** What a site's script puts its post in the place of. Until then, and without it, it is a link. */
export function createQuotation(className: string, address: string, text: string): HTMLElement {
  const quotation = document.createElement('blockquote');
  quotation.className = className;
  const link = document.createElement('a');
  Object.assign(link, { href: address, textContent: text, target: '_blank', rel: 'noopener' });
  link.className = 'text-accent-ink text-note underline underline-offset-3';
  quotation.append(link);
  return quotation;
}
