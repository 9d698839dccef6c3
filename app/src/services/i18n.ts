import i18n, { type ThirdPartyModule } from 'i18next';
import { initReactI18next } from 'react-i18next';
import type { EN_MESSAGES } from '../content/en';
import { FIRST_TEXTS } from '../content/firstTexts';
import { reportLocalFailure } from '../storage/reportLocalFailure';
import { listenToStorage, readText, writeText } from '../storage/storedText';
import { LANGUAGE_KEY, normalizeLanguageChoice, normalizeLanguageTag } from '../utils/language';
import { whenIdle } from './whenIdle';

// Unknown keys do not compile. A key with a variable ending needs a default text: t(`….${id}`, id).
declare module 'i18next' {
  interface CustomTypeOptions {
    resources: { translation: typeof EN_MESSAGES };
  }
}

const DICTIONARIES = {
  'zh-CN': async () => (await import('../content/zhCN')).ZH_CN_MESSAGES,
  en: async () => (await import('../content/en')).EN_MESSAGES,
};

type Language = keyof typeof DICTIONARIES;

const SCREEN_CHECK_MS = 500;

const first = dictionaryFor(embeddedLanguage() || readText(LANGUAGE_KEY) || navigator.language);
const second = first === 'en' ? 'zh-CN' : 'en';
let wanted: Language = first;
const loaded = new Set<Language>();

i18n.on('languageChanged', (language) => {
  document.documentElement.lang = language;
});

// For each component, the library copies all own properties of this object, so it gets one without any.
const forScreens: ThirdPartyModule = {
  type: '3rdParty',
  init: (instance) => initReactI18next.init(Object.create(instance)),
};

i18n.use(forScreens).init({
  lng: first,
  supportedLngs: ['zh-CN', 'en'],
  fallbackLng: ['zh-CN', 'en'],
  resources: FIRST_TEXTS,
  interpolation: { escapeValue: false },
});

rememberTexts();
setTimeout(prepareSecond, SCREEN_CHECK_MS);

listenToStorage((key) => {
  const stored = key === LANGUAGE_KEY && readText(LANGUAGE_KEY);
  if (stored) show(stored);
});

export { i18n };

/** Waits for a part, and loads the texts and styles that the first screen leaves out. */
export async function withTextsAndStyles<Part>(loading: Promise<Part>): Promise<Part> {
  const texts = load(dictionaryFor(i18n.language));
  const [part] = await Promise.all([loading, texts, import('../ui/styles.css')]);
  return part;
}

/**
 * Remembers texts and functions. The library would go through all of its options for every text,
 * and create a function for every component. A screen has hundreds of both, mostly the same.
 */
function rememberTexts() {
  type Translate = (key: string, ...options: unknown[]) => string;
  const getFixedT = i18n.getFixedT as unknown as (language: string) => Translate;
  const functions = new Map<string, Translate>();
  const texts = new Map<string, string>();
  i18n.store.on('added', () => texts.clear());

  i18n.getFixedT = ((language: string) => {
    const known = functions.get(language);
    if (known) return known;
    const translate = getFixedT(language);
    const t: Translate = (key, ...options) => {
      if (options.length) return translate(key, ...options);
      const name = `${language} ${key}`;
      const text = texts.get(name) ?? translate(key);
      texts.set(name, text);
      return text;
    };
    functions.set(language, t);
    return t;
  }) as unknown as typeof i18n.getFixedT;
}

/** Changes the language of all windows. */
export function setLanguage(tag: unknown) {
  const choice = normalizeLanguageChoice(tag);
  if (!choice) return;
  try {
    writeText(LANGUAGE_KEY, choice);
  } catch (error) {
    reportLocalFailure(error);
    show(choice);
  }
}

async function show(tag: string) {
  wanted = dictionaryFor(tag);
  if (wanted === i18n.language) return;
  await tryToLoad(wanted);
  if (loaded.has(wanted)) i18n.changeLanguage(wanted);
}

/** Loads the other language after the first screen, so that the user can switch at once. */
function prepareSecond() {
  if (document.querySelector('[data-loading]')) setTimeout(prepareSecond, SCREEN_CHECK_MS);
  else whenIdle(() => tryToLoad(second));
}

/** Loads a language. If that fails, the next switch tries again. */
async function tryToLoad(language: Language) {
  try {
    await load(language);
  } catch (error) {
    console.warn('Failed to load a language:', error);
  }
}

async function load(language: Language) {
  if (loaded.has(language)) return;
  const texts = await DICTIONARIES[language]();
  // Many components ask for the texts at the same time, and each call would copy all of them.
  if (!loaded.has(language)) i18n.addResourceBundle(language, 'translation', texts);
  loaded.add(language);
}

/** A site that embeds a module sets the language in the address. */
function embeddedLanguage(): string | null {
  const isEmbedded = location.pathname.startsWith('/embed/');
  return isEmbedded ? new URLSearchParams(location.search).get('lang') : null;
}

function dictionaryFor(tag: string): Language {
  return /^en\b/.test(normalizeLanguageTag(tag)) ? 'en' : 'zh-CN';
}
