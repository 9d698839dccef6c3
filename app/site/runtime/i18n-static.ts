/*
 * Translates the markup of a static page and offers the same texts to the page's scripts as
 * `window.i18n`. On start, `init` picks a language, loads its file and lets `show` put it into the
 * page; a click on a switcher or a change in another window goes through `changeLanguage` to the
 * same `show`. Both paths take a number from `requests` and drop their texts if a later one has
 * been taken meanwhile. Failed loads fall back to the default language and then to no texts, which
 * leaves the markup as it is.
 */
import { settings } from '../../src/services/settings';
import { readText, writeText } from '../../src/storage/storedText';
import { isRecord } from '../../src/utils/isRecord';
import { LANGUAGE_KEY, normalizeLanguageChoice } from '../../src/utils/language';
import { initAutoHideToc } from './initAutoHideToc';
import { initMobileMenu } from './initMobileMenu';
import { initStaticSiteAutoUpdate } from './initStaticSiteAutoUpdate';

type Translations = Record<string, unknown>;
type Options = Record<string, unknown>;

const DEFAULT_LANG = 'zh-CN';
/**
 * The texts wait for this lookup, so it gets less time than the file.
 */
const COUNTRY_WAIT_MS = 1500;
const FILE_WAIT_MS = 5000;
/** `t` takes translations or options as its second argument. Only translations have one of these keys. */
const SECTIONS = ['landing', 'common', 'board_page', 'calendar_page'];

/** The texts of a page of the site, for its scripts. The page's markup already holds the Chinese ones. */
const i18n = {
  // The language on show wins. Before there is one, the stored choice counts, then the browser's
  // language.
  getLanguage: () => i18n.currentLanguage ?? getStoredLanguage() ?? getNavigatorFallbackLanguage(),
  loadTranslations,
  t,
  changeLanguage,
  translations: null as Translations | null,
  currentLanguage: null as string | null,
  isReady: false,
};

declare global {
  interface Window {
    i18n: typeof i18n;
  }
  interface WindowEventMap {
    i18nReady: CustomEvent;
    languageChanged: CustomEvent;
  }
}

/** Counts changes of the language: texts that arrive after a later change are ignored. */
let requests = 0;

document.documentElement.lang = i18n.getLanguage();
// Set before `init` runs, so other scripts can reach the object while the texts are still loading.
window.i18n = i18n;
// While the document is loading, elements further down may not exist yet.
if (document.readyState === 'loading') document.addEventListener('DOMContentLoaded', init);
else init();

async function init() {
  try {
    const request = ++requests;
    // The switch works before the first texts have arrived, which may take long on a slow connection.
    bindLanguageSwitchers(i18n.getLanguage());
    // Registered before the first wait, so a choice made in another window can already overtake
    // this start.
    window.addEventListener('storage', followOtherWindows);

    const lang = await detectInitialLanguage();
    // Checked before and after the load. If this start is number 1 and a click makes `requests` 2,
    // its texts are not loaded, or are loaded and not shown.
    const translations = request === requests && (await loadTranslations(lang));
    if (translations && request === requests) show(lang, translations);
    initAutoHideToc();
    initMobileMenu();
    initStaticSiteAutoUpdate();
    // The texts may also come from a change that finished during the wait. If that change is still
    // loading, there are none yet, and it announces them itself.
    if (i18n.translations) announce('i18nReady');
  } finally {
    // Some pages hide their text until it is translated.
    requestAnimationFrame(() => document.body.style.removeProperty('opacity'));
  }
}

async function changeLanguage(lang: string) {
  // Counted before anything else, even if the language turns out to be on show already. With
  // English shown and Chinese loading, a click on English thus drops the Chinese texts.
  const request = ++requests;
  try {
    writeText(LANGUAGE_KEY, lang);
  } catch (error) {
    // A browser may refuse to store anything. The change goes on without it.
    console.warn('The language holds for this page only:', error);
  }
  if (lang === i18n.currentLanguage && i18n.translations) return;
  const translations = await loadTranslations(lang);
  if (request !== requests) return;
  show(lang, translations);
  announce('i18nReady');
  announce('languageChanged');
}

function show(lang: string, translations: Translations) {
  // The state must be set before `translateSource`, which reads the language for the `lang`
  // attribute from it.
  i18n.translations = translations;
  i18n.currentLanguage = lang;
  i18n.isReady = true;
  translateSource(translations);
  bindLanguageSwitchers(lang);
}

function announce(event: 'i18nReady' | 'languageChanged') {
  const { translations, currentLanguage: lang } = i18n;
  window.dispatchEvent(new CustomEvent(event, { detail: { translations, lang } }));
}

/**
 * The browser sends this event only to the other windows. A removed value or a cleared storage
 * arrives as null and changes nothing.
 */
function followOtherWindows({ key, newValue }: StorageEvent) {
  const lang = key === LANGUAGE_KEY && newValue && getStoredLanguage(newValue);
  if (lang) changeLanguage(lang);
}

/** The stored language in today's notation. One that an older version stored is stored anew. */
function getStoredLanguage(stored = readText(LANGUAGE_KEY)): string | null {
  // Takes off the quotes around a value stored as JSON: `"en-US"` with quotes becomes `en-US`
  // before it is normalized.
  const lang = normalizeLanguageChoice(stored?.replace(/^"(.*)"$/, '$1'));
  if (lang && lang !== stored) {
    try {
      writeText(LANGUAGE_KEY, lang);
    } catch {}
  }
  return lang;
}

function getNavigatorFallbackLanguage(): string {
  // `en-GB` gives English. Any language that doesn't start with `en` gives the default.
  return navigator.language.startsWith('en') ? 'en' : DEFAULT_LANG;
}

async function detectInitialLanguage(): Promise<string> {
  const stored = getStoredLanguage();
  if (stored) return stored;
  if (!settings.countryUrl) return getNavigatorFallbackLanguage();
  try {
    const answer = await fetchJSON(settings.countryUrl, COUNTRY_WAIT_MS);
    // An answer without a usable country counts as outside China. Only a failure leads to the
    // browser's language.
    const lang = isRecord(answer) && answer.country === 'CN' ? 'zh-CN' : 'en';
    // The reader may have chosen a language while the country was looked up.
    if (!readText(LANGUAGE_KEY)) writeText(LANGUAGE_KEY, lang);
    // If the reader has chosen meanwhile, this result is stale, and the request number in `init`
    // discards it.
    return lang;
  } catch {
    return getNavigatorFallbackLanguage();
  }
}

/**
 * Does not reject when a file fails: `fr` without a file leads to `zh-CN`, and if that fails too,
 * to an empty object. Callers need no error handling of their own.
 */
async function loadTranslations(lang: string): Promise<Translations> {
  // The stored text could be anything, and must not lead to another file.
  const file = /^[\w-]+$/.test(lang) ? lang : DEFAULT_LANG;
  try {
    return (await fetchJSON(`/locales/${file}.json`, FILE_WAIT_MS)) as Translations;
  } catch (error) {
    console.error('i18n load error:', error);
    return file === DEFAULT_LANG ? {} : loadTranslations(DEFAULT_LANG);
  }
}

async function fetchJSON(url: string, timeoutMs: number): Promise<unknown> {
  const response = await fetch(url, { signal: AbortSignal.timeout(timeoutMs) });
  // `fetch` also resolves for a 404, so the status has to be turned into an error for the
  // fallbacks to work.
  if (!response.ok) throw new Error(`Request failed: ${response.status}`);
  return response.json();
}

function translateSource(translations: Translations) {
  for (const element of document.querySelectorAll<HTMLElement>('[data-i18n]')) {
    const { i18n: key = '', i18nAttr: attribute, i18nArgs: args } = element.dataset;
    const source = getValueFromTranslations(key, translations);
    // A missing key, or one that names a group or list, keeps the text already in the page.
    if (typeof source !== 'string') continue;
    // Judged by the dictionary's text before the arguments go in, so a `<` in an argument can't
    // turn plain text into markup.
    const isMarkup = source.includes('<');
    const text = args ? interpolate(source, readArgs(args, isMarkup)) : source;
    // Fields get a placeholder even if `data-i18n-attr` names another attribute.
    if (element instanceof HTMLInputElement || element instanceof HTMLTextAreaElement) {
      element.placeholder = text;
    } else if (attribute) {
      element.setAttribute(attribute, text);
    } else if (isMarkup) {
      element.innerHTML = text;
    } else if (element.textContent !== text) {
      element.textContent = text;
    }
  }
  document.documentElement.lang = i18n.getLanguage();
}

/**
 * Arguments that can't be read count as none, so their marks in the text become empty.
 */
function readArgs(args: string, isMarkup: boolean): Options {
  try {
    const values = Object.entries<unknown>(JSON.parse(args));
    return Object.fromEntries(
      values.map(([name, value]) => [name, isMarkup ? escapeMarkup(String(value)) : value]),
    );
  } catch {
    return {};
  }
}

/**
 * The `&` must come first, or the `&` of a fresh `&lt;` would be escaped again.
 */
const escapeMarkup = (text: string) =>
  text.replaceAll('&', '&amp;').replaceAll('<', '&lt;').replaceAll('"', '&quot;');

/** Finds the text of a key. Takes options, or translations to search and then options. */
function t(key: string, ...args: [Options?, Options?]): unknown {
  const [translations, options] = resolveTArgs(args);
  const value = getValueFromTranslations(key, translations);
  // A list is handed out only on request. Otherwise the caller gets the key, as for a missing
  // text.
  if (Array.isArray(value)) return options.returnObjects === true ? value : key;
  return typeof value === 'string' ? interpolate(value, options) : (value ?? key);
}

function resolveTArgs([first, second]: [Options?, Options?]): [Translations, Options] {
  // `{ time: 3 }` has none of the section names and counts as options. An option named like a
  // section, such as `common`, would be taken for translations.
  return isRecord(first) && SECTIONS.some((section) => Object.hasOwn(first, section))
    ? [first, second ?? {}]
    : [i18n.translations ?? {}, first ?? {}];
}

/**
 * Follows the key one name at a time, and stays undefined from the first name that is missing.
 * Only own properties count, so a name like `constructor` finds nothing inherited.
 */
function getValueFromTranslations(key: string, translations: Translations): unknown {
  return key
    .split('.')
    .reduce<unknown>(
      (node, name) =>
        node instanceof Object && Object.hasOwn(node, name)
          ? (node as Translations)[name]
          : undefined,
      translations,
    );
}

const interpolate = (text: string, options: Options) =>
  text.replace(/{{\s*(\w+)\s*}}/g, (_mark, name) => String(options[name] ?? ''));

/**
 * Runs again at each change to move the active class. The `i18nBound` mark keeps a control from
 * getting a second listener, while controls added since the last run get their first.
 */
function bindLanguageSwitchers(currentLang: string) {
  for (const control of document.querySelectorAll<HTMLElement>('[data-i18n-lang]')) {
    const { i18nLang: lang = DEFAULT_LANG, i18nBound } = control.dataset;
    control.classList.toggle('i18n-active', lang === currentLang);
    if (i18nBound) continue;
    control.dataset.i18nBound = 'true';
    control.addEventListener('click', (event) => {
      // A switcher may be a link, which would otherwise leave the page.
      event.preventDefault();
      changeLanguage(lang);
    });
  }
}
