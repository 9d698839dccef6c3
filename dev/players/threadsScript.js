// @ts-nocheck: it only knows what the site puts into the page.
/* Stands in for the script of the threads site: it puts frames in the place of quotations. */
window.instgrm = {
  Embeds: {
    process() {
      for (const quotation of document.querySelectorAll('blockquote.text-post-media')) {
        const frame = document.createElement('iframe');
        frame.src = `${quotation.dataset.textPostPermalink}/embed`;
        frame.title = 'Threads post';
        frame.style.cssText = 'width: 100%; height: 320px; border: 0';
        quotation.replaceWith(frame);
      }
    },
  },
};
window.instgrm.Embeds.process();
