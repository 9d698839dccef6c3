// Runs inline at the head of a page that holds both languages: it shows the one that was chosen on the site
// or in the application, else the browser's.
(() => {
  /** @type {string | null} */
  let language = null;
  try {
    language = localStorage.getItem('nefo-language');
  } catch {}
  const isChinese = /^"*zh/i.test(language || navigator.language);
  document.documentElement.lang = isChinese ? 'zh-CN' : 'en';
})();
