import i18n from 'i18next';
import { initReactI18next } from 'react-i18next';
import type { EN_MESSAGES } from '../content/en';
import { readLanguage } from '../storage/language';

declare module 'i18next' {
  interface CustomTypeOptions {
    resources: { translation: typeof EN_MESSAGES };
  }
}

const DICTIONARIES = {
  'zh-CN': async () => (await import('../content/zhCN')).ZH_CN_MESSAGES,
  en: async () => (await import('../content/en')).EN_MESSAGES,
};

const language = readLanguage() || navigator.language;
const [first, second] = /^"?en\b/.test(language)
  ? (['en', 'zh-CN'] as const)
  : (['zh-CN', 'en'] as const);

// Every screen waits for this module, so nobody ever sees a key. The other language follows.
await i18n.use(initReactI18next).init({
  lng: first,
  supportedLngs: ['zh-CN', 'en'],
  fallbackLng: ['zh-CN', 'en'],
  resources: { [first]: { translation: await DICTIONARIES[first]() } },
  interpolation: { escapeValue: false },
});
DICTIONARIES[second]().then((messages) => {
  i18n.addResourceBundle(second, 'translation', messages);
  // Whoever switched before it was here is still reading the first language.
  if (i18n.language === second) i18n.changeLanguage(second);
});

export { i18n };
