import { existsSync, readdirSync, readFileSync } from 'node:fs';
import { join } from 'node:path';

const ENTRIES = 'app/src/entries';
const TASK_LIST = 'app/src/tasks/braindump/BrainDump.tsx';

/** The files of the dashboard's first screen. Everything else loads later. */
export const DASHBOARD = [`${ENTRIES}/main.tsx`, TASK_LIST];

/** The small windows of the desktop application. */
export const WINDOWS = [`${ENTRIES}/settings.tsx`, 'app/src/windows/quickAdd/openQuickAdd.tsx'];

/** The files of all pages, and the task list, which most of them show. */
export const findPages = () => [
  TASK_LIST,
  ...readdirSync(ENTRIES)
    .filter((file) => !file.includes('.test.'))
    .map((file) => join(ENTRIES, file)),
];

/** Finds all code files that these files import, directly or through others. */
export const findFirstFiles = (files: readonly string[]): string[] => [
  ...followImports(files.filter(isCode), readImports),
];

/** Returns these files and all that they need, directly or through others. */
export function followImports(
  files: readonly string[],
  findImports: (file: string) => readonly string[],
): ReadonlySet<string> {
  const found = new Set(files);
  // A loop over a set also visits elements that are added during the loop.
  for (const file of found) {
    for (const imported of findImports(file)) found.add(imported);
  }
  return found;
}

const readImports = (path: string): string[] =>
  [...readFileSync(path, 'utf8').matchAll(IMPORT)].flatMap(([, imported = '']) => {
    const start = join(path, '..', imported);
    const file = ['.ts', '.tsx', ''].map((ending) => start + ending).find(existsSync);
    return file && isCode(file) ? [file] : [];
  });

const isCode = (file: string) => /\.tsx?$/.test(file);

/** Leaves out imports of types, which add no code, and `import()`, which loads later. */
const IMPORT = /^(?:import|export)(?! type)[^'"`;()]*'(\.[^']+)'/gm;
