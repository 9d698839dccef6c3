// Runs inline at the end of the web site's pages: who reads English never sees their Chinese texts.
(() => {
  /** @type {string | null} */
  let language = null;
  try {
    language = localStorage.getItem('nefo-language');
  } catch {}
  if (!/^"?en/.test(language || navigator.language)) return;
  const texts = JSON.parse(document.getElementById('english-texts')?.textContent ?? '{}');
  for (const element of document.querySelectorAll('[data-i18n]')) {
    if (!(element instanceof HTMLElement)) continue;
    const { i18n = '', i18nAttr, i18nArgs = '{}' } = element.dataset;
    const args = JSON.parse(i18nArgs);
    /** @type {string | undefined} */
    const text = texts[i18n]?.replace(
      /{{(\w+)}}/g,
      (/** @type {string[]} */ ...[, name = '']) => args[name],
    );
    if (text === undefined) continue;
    if (i18nAttr) element.setAttribute(i18nAttr, text);
    else if (text.includes('<')) element.innerHTML = text;
    else element.textContent = text;
  }
  document.documentElement.lang = 'en';
})();
