import { existsSync, readdirSync, readFileSync } from 'node:fs';
import { join } from 'node:path';

const ENTRIES = 'app/src/entries';
const TASK_LIST = 'app/src/tasks/braindump/BrainDump.tsx';

/** What the dashboard consists of until more of it arrives. */
export const DASHBOARD = [`${ENTRIES}/main.tsx`, TASK_LIST];

/** Every page, and the task list, which most of them show. */
export const findPages = () => [
  TASK_LIST,
  ...readdirSync(ENTRIES)
    .filter((file) => !file.includes('.test.'))
    .map((file) => join(ENTRIES, file)),
];

/** Finds all code that these files bring along. */
export function findFirstFiles(files: readonly string[]): string[] {
  const found = new Set(files.filter(isCode));
  // A set also walks through what is added on the way.
  for (const path of found) {
    for (const [, imported = ''] of readFileSync(path, 'utf8').matchAll(IMPORT)) {
      const start = join(path, '..', imported);
      const file = ['.ts', '.tsx', ''].map((ending) => start + ending).find(existsSync);
      if (file && isCode(file)) found.add(file);
    }
  }
  return [...found];
}

const isCode = (file: string) => /\.tsx?$/.test(file);

/** Types bring no code along, and what is imported in brackets comes later. */
const IMPORT = /^(?:import|export)(?! type)[^'"`;()]*'(\.[^']+)'/gm;
