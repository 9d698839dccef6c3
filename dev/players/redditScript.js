// @ts-nocheck: it only knows what the site puts into the page.
/* Stands in for the script of the discussion site, which works through the page each time it comes. */
for (const quotation of document.querySelectorAll('blockquote.reddit-embed-bq')) {
  const frame = document.createElement('iframe');
  frame.src = quotation.querySelector('a').href.replace('www.', 'embed.');
  frame.title = 'Reddit thread';
  frame.style.cssText = 'width: 100%; height: 240px; border: 0';
  quotation.replaceWith(frame);
}
