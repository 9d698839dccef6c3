// Runs inline at the head of the web site's pages. Their texts are Chinese, so for an English reader they are
// hidden until `textsBeforePaint.js` has replaced them.
(() => {
  /** @type {string | null} */
  let language = null;
  try {
    language = localStorage.getItem('nefo-language');
  } catch {}
  if (!/^"?en/.test(language || navigator.language)) return;
  document.documentElement.lang = 'en';
  document.documentElement.dataset.translating = '';
})();
