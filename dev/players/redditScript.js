// @ts-nocheck: these names come from the site.
/* Replaces the script of the discussion site, which handles all quotations each time it is loaded. */
for (const quotation of document.querySelectorAll('blockquote.reddit-embed-bq')) {
  const frame = document.createElement('iframe');
  frame.src = quotation.querySelector('a').href.replace('www.', 'embed.');
  frame.title = 'Reddit thread';
  frame.style.cssText = 'width: 100%; height: 240px; border: 0';
  quotation.replaceWith(frame);
}
