import i18n, { type ThirdPartyModule } from 'i18next';
import { initReactI18next } from 'react-i18next';
import type { EN_MESSAGES } from '../content/en';
import { FIRST_TEXTS } from '../content/firstTexts';
import { reportLocalFailure } from '../storage/reportLocalFailure';
import { listenToStorage, readText, writeText } from '../storage/storedText';
import { LANGUAGE_KEY, normalizeLanguageChoice, normalizeLanguageTag } from '../utils/language';
import { whenIdle } from './whenIdle';

// An unknown key does not compile. One that ends in any text takes a default: t(`….${id}`, id).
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

// For each component, the library copies all properties that it finds on what it is given here.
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

/** Brings the texts and styles along that only parts need which come after the first screen. */
export async function withTextsAndStyles<Part>(loading: Promise<Part>): Promise<Part> {
  const texts = load(dictionaryFor(i18n.language));
  const [part] = await Promise.all([loading, texts, import('../ui/styles.css')]);
  return part;
}

/**
 * The library goes through all of its options for every text, and makes a new function for every
 * component. A screen has hundreds of both, and they are mostly the same.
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

/** Switches every window. */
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

/** Makes a switch immediate, but takes nothing from the first screen while that still loads. */
function prepareSecond() {
  if (document.querySelector('[data-loading]')) setTimeout(prepareSecond, SCREEN_CHECK_MS);
  else whenIdle(() => tryToLoad(second));
}

/** What did not arrive is asked for again by the next switch. */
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
  // Every part of a screen asks for them at the same time, and each adding would copy them.
  if (!loaded.has(language)) i18n.addResourceBundle(language, 'translation', texts);
  loaded.add(language);
}

/** A site that embeds a module says in which language. */
function embeddedLanguage(): string | null {
  const isEmbedded = location.pathname.startsWith('/embed/');
  return isEmbedded ? new URLSearchParams(location.search).get('lang') : null;
}

function dictionaryFor(tag: string): Language {
  return /^en\b/.test(normalizeLanguageTag(tag)) ? 'en' : 'zh-CN';
}
