/**
 * Creates the element that a site's script replaces by the post. Until then, or if the script doesn't
 * load, it shows a link to the post.
 */
export function createQuotation(className: string, address: string, text: string): HTMLElement {
  const quotation = document.createElement('blockquote');
  quotation.className = className;
  const link = document.createElement('a');
  Object.assign(link, { href: address, textContent: text, target: '_blank', rel: 'noopener' });
  link.className = 'text-accent-ink text-note underline underline-offset-3';
  quotation.append(link);
  return quotation;
}
