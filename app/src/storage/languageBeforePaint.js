// Runs inline at the head of the web site's pages, whose texts are Chinese until their end is there.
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
