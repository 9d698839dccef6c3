import { existsSync, readdirSync, readFileSync } from 'node:fs';
import { join } from 'node:path';
import type { Plugin } from 'vite';
import { LANGUAGES, readLocale } from './localeFiles.ts';

const PAGES = 'app/src/entries';
const TASK_LIST = 'app/src/tasks/braindump/BrainDump';

/** Of all texts, a page waits only for those that its code names. The others come after it. */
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

/** Matches the name of every text that the pages and the task list may show from the start. */
function findNames(): RegExp {
  const files = new Set([TASK_LIST, ...readdirSync(PAGES).map((file) => join(PAGES, file))]);
  const names: string[] = [];
  // A set also walks through what is added on the way.
  for (const path of files) {
    const file = ['.ts', '.tsx', ''].map((ending) => path + ending).find(existsSync);
    if (!file || !/\.tsx?$/.test(file)) continue;
    const code = readFileSync(file, 'utf8');
    for (const [, imported = ''] of code.matchAll(IMPORT)) files.add(join(file, '..', imported));
    for (const [, name = '', value] of code.matchAll(/['"`](\w+\.[\w.]+)(\$?)/g)) {
      // A value may complete the name. Otherwise only plurals go on, after a line.
      names.push(value ? name : `${name}(?![a-z0-9])`);
    }
  }
  return new RegExp(`^(${names.join('|')})`, 'i');
}

/** Types bring no code along, and what is imported in brackets comes later. */
const IMPORT = /^(?:import|export)(?! type)[^'"`;()]*'(\.[^']+)'/gm;
