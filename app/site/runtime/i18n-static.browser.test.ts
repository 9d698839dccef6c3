/*
 * Runs the translation script once in a real page, from a stored language through two later
 * changes. The script starts working as soon as it is imported, so the stubbed `fetch`, the stored
 * language and the markup must be in place before. The steps share that one page and its state, so
 * their order matters.
 */
import { expect, test, vi } from 'vitest';

/**
 * Only these two languages have a file. Any other gets a 404, which sends the script to its
 * fallback.
 */
const TEXTS: Record<string, object> = {
  'zh-CN': { landing: { title: '标题' } },
  en: {
    landing: {
      title: 'A <strong>title</strong> for {{name}}',
      plain: 'Opened {{ time }} days ago',
      list: ['One', 'Two'],
    },
  },
};

/**
 * The addresses in the order they were requested, to tell which file a language led to.
 */
const asked: string[] = [];
vi.stubGlobal('fetch', async (url: string) => {
  asked.push(url);
  const texts = TEXTS[/locales\/(.+)\.json/.exec(url)?.[1] ?? ''];
  return new Response(JSON.stringify(texts), { status: texts ? 200 : 404 });
});

test('a page turns into the stored language, and its scripts find the texts', async () => {
  // The quotes and the region are both to be gone once the script has read the value.
  localStorage.setItem('nefo-language', '"en-US"');
  document.body.innerHTML = `
    <h1 data-i18n="landing.title" data-i18n-args='{"name":"<img>"}'>标题</h1>
    <p data-i18n="landing.plain" data-i18n-args='{"time":"<3"}'>打开</p>
    <p data-i18n="landing.missing">还在</p>
    <img alt="" data-i18n="landing.plain" data-i18n-attr="title">
    <input data-i18n="landing.plain">
    <button data-i18n-lang="en">EN</button>`;
  // A static import would be hoisted and run before the markup exists.
  await import('./i18n-static');
  const { i18n } = window;
  await vi.waitFor(() => expect(i18n.isReady).toBe(true));

  expect(localStorage.getItem('nefo-language')).toBe('en');
  // The dictionary's markup stays markup, while the `<` in the argument is escaped.
  expect(document.querySelector('h1')?.innerHTML).toBe('A <strong>title</strong> for &lt;img&gt;');
  // A text without markup is set as plain text, so `<3` needs no escaping. A missing key leaves
  // the words of the page.
  expect([...document.querySelectorAll('p')].map(({ textContent }) => textContent)).toEqual([
    'Opened <3 days ago',
    '还在',
  ]);
  // Without `data-i18n-args` the marks stay in the text.
  expect(document.querySelector('img')?.title).toBe('Opened {{ time }} days ago');
  expect(document.querySelector('input')?.placeholder).toBe('Opened {{ time }} days ago');
  expect(document.querySelector('button')?.className).toBe('i18n-active');

  expect(i18n.t('landing.plain', { time: 3 })).toBe('Opened 3 days ago');
  // A missing value becomes empty, which leaves two spaces.
  expect(i18n.t('landing.plain')).toBe('Opened  days ago');
  expect(i18n.t('landing.list')).toBe('landing.list');
  expect(i18n.t('landing.list', { returnObjects: true })).toEqual(['One', 'Two']);
  expect(i18n.t('landing.none')).toBe('landing.none');
  // The first object has a `landing` key, so it counts as translations and the second one as
  // options.
  expect(i18n.t('landing.title', { landing: { title: 'Given {{name}}' } }, { name: 'here' })).toBe(
    'Given here',
  );

  // The first `i18nReady` has already been sent, so only the changes below are heard.
  const heard: string[] = [];
  for (const event of ['i18nReady', 'languageChanged'] as const) {
    window.addEventListener(event, ({ detail }) => void heard.push(`${event} ${detail.lang}`));
  }
  vi.spyOn(console, 'error').mockImplementation(() => {});
  // A stored language is only text, and must not make the page load any other file.
  await i18n.changeLanguage('../secret');
  expect(asked.at(-1)).toBe('/locales/zh-CN.json');
  // There is no French file, so the Chinese texts appear, yet the chosen language remains `fr`.
  await i18n.changeLanguage('fr');
  expect(document.querySelector('h1')?.textContent).toBe('标题');
  expect(i18n.getLanguage()).toBe('fr');
  expect(heard).toEqual([
    'i18nReady ../secret',
    'languageChanged ../secret',
    'i18nReady fr',
    'languageChanged fr',
  ]);
});
