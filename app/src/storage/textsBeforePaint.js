// Runs inline at the end of the web site's pages, and replaces their Chinese texts for an English reader. The
// head has already hidden them, since a page may be painted while the rest of it is on its way.
(() => {
  const page = document.documentElement;
  if (page.dataset.translating === undefined) return;
  try {
    const texts = JSON.parse(document.getElementById('english-texts')?.textContent ?? '{}');
    for (const element of document.querySelectorAll('[data-i18n]')) {
      if (element instanceof HTMLElement) translate(element, texts);
    }
  } finally {
    delete page.dataset.translating;
  }

  function translate(
    /** @type {HTMLElement} */ element,
    /** @type {Record<string, string | undefined>} */ texts,
  ) {
    const { i18n = '', i18nAttr, i18nArgs = '{}' } = element.dataset;
    const args = JSON.parse(i18nArgs);
    const text = texts[i18n]?.replace(/{{(\w+)}}/g, (...[, name = '']) => args[name] ?? '');
    if (text === undefined) return;
    if (i18nAttr) element.setAttribute(i18nAttr, text);
    else if (text.includes('<')) element.innerHTML = text;
    else element.textContent = text;
  }
})();
