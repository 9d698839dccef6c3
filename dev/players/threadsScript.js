// @ts-nocheck: these names come from the site.
/* Replaces the script of the threads site, which turns quotations into frames. */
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
