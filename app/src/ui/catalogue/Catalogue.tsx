/*
 * Lays out two halves of the same cards, one light and one dark, each with its own language. The
 * language of a half selects three things together: the sample texts, the translations that its
 * controls read from the provider, and the `lang` attribute. The message bundles are registered
 * when the module loads, before anything renders.
 */
import { useState } from 'react';
import { I18nextProvider } from 'react-i18next';
import { EN_MESSAGES } from '../../content/en';
import { ZH_CN_MESSAGES } from '../../content/zhCN';
import { i18n } from '../../services/i18n';
import { GlobalTooltip } from '../GlobalTooltip';
import { SegmentedControl } from '../SegmentedControl';
import { CaptureCard } from './CaptureCard';
import { ChooseCard } from './ChooseCard';
import { OverCard } from './OverCard';
import { PressCard } from './PressCard';
import { ReadCard } from './ReadCard';
import { SAMPLES } from './samples';
import { WaitCard } from './WaitCard';
import { WriteCard } from './WriteCard';

/**
 * Taken from the samples, so a language that is added there also needs an entry in `TRANSLATIONS`
 * and an option in the switch.
 */
type Language = keyof typeof SAMPLES;

// This page needs both languages at once. Other pages load the second one only when it is chosen.
i18n.addResourceBundle('en', 'translation', EN_MESSAGES);
i18n.addResourceBundle('zh-CN', 'translation', ZH_CN_MESSAGES);

/**
 * Each clone has a fixed language but shares the messages of `i18n`. Choosing a language in one
 * half therefore changes neither the other half nor the rest of the app. The clones are made once
 * here, so a render does not create new ones.
 */
const TRANSLATIONS = {
  en: i18n.cloneInstance({ lng: 'en' }),
  'zh-CN': i18n.cloneInstance({ lng: 'zh-CN' }),
};

/** Shows all controls in both themes and both languages, side by side. */
export function Catalogue() {
  // The tooltip stands once beside the halves and not in each of them.
  return (
    <main className="grid min-h-dvh lg:grid-cols-2">
      <Half theme="light" firstLanguage="en" />
      <Half theme="dark" firstLanguage="zh-CN" />
      <GlobalTooltip />
    </main>
  );
}

function Half({ theme, firstLanguage }: { theme: string; firstLanguage: Language }) {
  // `firstLanguage` counts only on the first render. After that, the switch in the header decides.
  const [language, setLanguage] = useState(firstLanguage);
  // The cards stay mounted when the language changes, so they get new texts but keep their state,
  // such as marks and typed words.
  const texts = SAMPLES[language];
  return (
    <I18nextProvider i18n={TRANSLATIONS[language]}>
      <div lang={language} className={`${theme} bg-page px-4 py-10 text-ink sm:px-10`}>
        <header className="mb-8 flex items-end justify-between gap-4">
          <div>
            <h1 className="font-extrabold text-brand">{texts.title}</h1>
            <p className="text-muted">{texts.lead}</p>
          </div>
          <SegmentedControl
            label="Language"
            value={language}
            onChange={setLanguage}
            options={[
              { value: 'en', label: 'EN' },
              { value: 'zh-CN', label: '中' },
            ]}
          />
        </header>
        <div className="flex flex-col gap-4 sm:gap-6">
          <CaptureCard texts={texts} />
          <PressCard texts={texts} />
          <OverCard texts={texts} />
          <ChooseCard texts={texts} />
          <WriteCard texts={texts} />
          <WaitCard texts={texts} />
          <ReadCard texts={texts} />
        </div>
      </div>
    </I18nextProvider>
  );
}
