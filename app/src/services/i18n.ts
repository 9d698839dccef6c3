import i18n from 'i18next';
import { initReactI18next } from 'react-i18next';
import type { EN_MESSAGES } from '../content/en';
import { reportLocalFailure } from '../storage/reportLocalFailure';
import { listenToStorage, readText, writeText } from '../storage/storedText';
import { LANGUAGE_KEY, normalizeLanguageChoice, normalizeLanguageTag } from '../utils/language';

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

const first = dictionaryFor(readText(LANGUAGE_KEY) || navigator.language);
const second = first === 'en' ? 'zh-CN' : 'en';

i18n.on('languageChanged', (language) => {
  document.documentElement.lang = language;
});

// Every screen waits for this module, so that nobody ever sees a key.
await i18n.use(initReactI18next).init({
  lng: first,
  supportedLngs: ['zh-CN', 'en'],
  fallbackLng: ['zh-CN', 'en'],
  resources: { [first]: { translation: await DICTIONARIES[first]() } },
  interpolation: { escapeValue: false },
});

DICTIONARIES[second]().then((messages) => {
  i18n.addResourceBundle(second, 'translation', messages);
  // Whoever was faster than this dictionary is still reading the first language.
  if (i18n.language === second) i18n.changeLanguage(second);
});

listenToStorage((key) => {
  const stored = key === LANGUAGE_KEY && readText(LANGUAGE_KEY);
  if (stored) show(stored);
});

export { i18n };

/** Switches every window. */
export function setLanguage(tag: unknown) {
  const choice = normalizeLanguageChoice(tag);
  if (!choice) return;
  show(choice);
  try {
    writeText(LANGUAGE_KEY, choice);
  } catch (error) {
    reportLocalFailure(error);
  }
}

function show(tag: string) {
  const language = dictionaryFor(tag);
  if (language !== i18n.language) i18n.changeLanguage(language);
}

function dictionaryFor(tag: string) {
  return /^en\b/.test(normalizeLanguageTag(tag)) ? 'en' : 'zh-CN';
}
