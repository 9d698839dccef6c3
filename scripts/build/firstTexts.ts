import { readFileSync } from 'node:fs';
import type { Plugin } from 'vite';
import { findFirstFiles, findPages } from './firstFiles.ts';
import { LANGUAGES, readLocale } from './localeFiles.ts';

/** Makes a page load only the texts first whose keys its code names. The others come later. */
export function firstTexts(): Plugin {
  return {
    name: 'tavrin-first-texts',
    apply: 'build',
    load(id) {
      if (!id.endsWith('content/firstTexts.ts')) return;
      const named = findNames();
      const texts = LANGUAGES.map((language) => {
        const translation = pickTexts(readLocale(language), '', named);
        return [language, { translation }];
      });
      return `export const FIRST_TEXTS = ${JSON.stringify(Object.fromEntries(texts))}`;
    },
  };
}

function pickTexts(node: object, path: string, named: RegExp): object | undefined {
  const picked = Object.entries(node).flatMap(([key, value]) => {
    const name = path + key;
    const text =
      typeof value === 'object' ? pickTexts(value, `${name}.`, named) : named.test(name) && value;
    return text ? [[key, text]] : [];
  });
  return picked.length ? Object.fromEntries(picked) : undefined;
}

/** Matches the keys of all texts that the pages and the task list may show on their first screen. */
function findNames(): RegExp {
  // Keys in `records` are used by components, and those that need them load later.
  const files = findFirstFiles(findPages()).filter((file) => !file.includes('/records/'));
  const names = files.flatMap((file) =>
    [...readFileSync(file, 'utf8').matchAll(NAME)].map(([, name = '', value]) =>
      // If a variable follows, any key that begins like this is needed. Otherwise only its plural forms.
      value ? name : `${name}(?![a-z0-9])`,
    ),
  );
  return new RegExp(`^(${names.join('|')})`, 'i');
}

/** Finds keys in quotes. Keys in the site's markup are left out, as that markup contains its texts. */
const NAME = /(?<!data-i18n=)['"`](\w+\.[\w.]+)(\$?)/g;
