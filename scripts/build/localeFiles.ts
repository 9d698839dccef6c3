import { readFileSync } from 'node:fs';
import type { Plugin } from 'vite';

export const LANGUAGES = ['zh-CN', 'en'] as const;
type Language = (typeof LANGUAGES)[number];

/** All texts of a language, by section. The web site's pages load them in this form. */
type LocaleFile = Record<string, object>;

const LOCALES = new URL('../../app/src/content/locales/', import.meta.url);

const SECTIONS = [
  ...['authPage', 'edgeDock', 'backup', 'brainDump', 'breathOrb', 'calendar', 'common'],
  ...['cycleTracker', 'data', 'dataModal', 'error', 'focusPill', 'helpModal', 'layout', 'layouts'],
  ...['levelUp', 'media', 'merge', 'nav', 'neuroMenu', 'noiseStrip', 'pasteBoard', 'pwa'],
  ...['reframer', 'settings', 'sos', 'stuckMode', 'xp', 'zen', 'landing', 'board_page'],
  ...['energy_menu_page', 'calendar_page', 'brain_dump_page', 'hormone_radar_page', 'about_page'],
  ...['privacy_policy_page', 'focus_clock_page', 'reframer_page', 'breath_orb_page', 'terms_page'],
  ...['energyBingo', 'current_features', 'desktopNotes', 'canvas', 'download_page', 'site_shell'],
  ...['data_page', 'embed_gallery'],
];

/** The texts of these pages are also found below `board_page`. */
const SHARED_WITH_BOARD = ['breath_orb_page', 'focus_clock_page', 'reframer_page'];

/** Replaces a setting in the legal texts that the owner has not made yet. */
const NOT_STATED: Record<Language, string> = { 'zh-CN': '尚未填写', en: 'not stated yet' };

/** Publishes the texts of both languages as files for the web site's pages. */
export function localeFiles(): Plugin {
  let settings: Record<string, unknown> = {};
  const write = (language: Language) => JSON.stringify(readLocale(language, settings), null, 2);
  return {
    name: 'tavrin-locale-files',
    configResolved: ({ env }) => {
      settings = env;
    },
    generateBundle() {
      for (const language of LANGUAGES) {
        const fileName = `locales/${language}.json`;
        this.emitFile({ type: 'asset', fileName, source: write(language) });
      }
    },
    configureServer({ middlewares }) {
      for (const language of LANGUAGES) {
        middlewares.use(`/locales/${language}.json`, (_request, response) => {
          response.setHeader('content-type', 'application/json').end(write(language));
        });
      }
    },
  };
}

/** Reads the texts, and fills in settings such as `%VITE_OWNER_NAME%`. */
export function readLocale(language: Language, settings: Record<string, unknown> = {}): LocaleFile {
  const locale: LocaleFile = Object.fromEntries(
    SECTIONS.map((section) => [section, readSection(language, section, settings)]),
  );
  for (const section of SHARED_WITH_BOARD) {
    locale.board_page = { ...locale.board_page, [section]: locale[section] };
  }
  return locale;
}

function readSection(language: Language, section: string, settings: Record<string, unknown>) {
  const file = readFileSync(new URL(`${language}/${section}.json`, LOCALES), 'utf8');
  return JSON.parse(file, (_key, text) =>
    typeof text === 'string'
      ? text.replace(/%(VITE_\w+)%/g, (_mark, name) =>
          escapeMarkup(String(settings[name] || NOT_STATED[language])),
        )
      : text,
  );
}

/** Texts with settings are shown as markup. */
function escapeMarkup(text: string): string {
  return text.replaceAll('&', '&amp;').replaceAll('<', '&lt;').replaceAll('"', '&quot;');
}
