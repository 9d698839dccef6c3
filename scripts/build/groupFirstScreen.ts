import { join } from 'node:path';
import { fileURLToPath } from 'node:url';
import type { Plugin, Rolldown } from 'vite';

/**
 * Puts the first screen's code into a few files. Cut by who shares what, it would come as a hundred
 * small ones, which load slower and compress worse.
 */
export function groupFirstScreen(): Plugin {
  let groups: ReadonlyMap<string, string> | null = null;
  let small: ReadonlySet<string> | null = null;
  const group = {
    debugName: 'first screen',
    // Each group already holds all that its modules import, or loads after the one that does.
    includeDependenciesRecursively: false,
    name(id: string, modules: Rolldown.ChunkingContext) {
      groups ??= findGroups(modules);
      // The dashboard's own styles would reach every page that shares a file with it.
      if (id.endsWith('.css')) return null;
      return groups.get(id) ?? (id.includes('/lucide-react/') ? 'icons' : null);
    },
  };
  const later = {
    debugName: 'later parts',
    includeDependenciesRecursively: false,
    // With fewer, a page of one module would load much that only others need.
    minShareCount: 7,
    name(id: string, modules: Rolldown.ChunkingContext) {
      small ??= findSmallPages(modules);
      return /\/app\/src\/.+\.tsx?$/.test(id) && !small.has(id) ? 'later' : null;
    },
  };
  return {
    name: 'tavrin-first-screen',
    buildStart() {
      groups = null;
      small = null;
    },
    config: () => ({
      build: {
        rolldownOptions: { output: { codeSplitting: { groups: [group, later] } } },
        modulePreload: {
          // Whatever loads a later part has these already, and need not name them.
          resolveDependencies: (_file, files, { hostType }) =>
            hostType === 'js'
              ? files.filter((file) => !/(runtime|site|window)-/.test(file))
              : files,
        },
      },
    }),
  };
}

/** The other pages load what they share with the dashboard, and nothing more. */
function findGroups(modules: Rolldown.ChunkingContext): ReadonlyMap<string, string> {
  const dashboard = findImports('entries/main.tsx', modules);
  const standalone = findImports('entries/standalone.tsx', modules);
  const taskList = findImports('tasks/braindump/BrainDump.tsx', modules);
  const groups = new Map([
    ...[...taskList].map((id) => [id, 'task-list'] as const),
    // Not the entry itself: whichever page shared a file with it would open the dashboard.
    ...[...dashboard]
      .slice(1)
      .map((id) => [id, standalone.has(id) ? 'page' : 'dashboard'] as const),
  ]);
  const shared = Object.entries(WINDOWS).flatMap(([name, file]) =>
    [...findImports(file, modules)].filter((id) => groups.has(id)).map((id) => [id, name] as const),
  );
  return new Map([...groups, ...shared]);
}

/**
 * Their pages are small, and made anew whenever the user opens one, as are those of the web site. What
 * several need comes with the last of them, which loads nothing of the others.
 */
const WINDOWS = {
  settings: 'entries/settings.tsx',
  window: 'entries/quickAdd.tsx',
  site: '../site/runtime/i18n-static.ts',
};

/** What these need stays apart from what only larger pages share. */
function findSmallPages(modules: Rolldown.ChunkingContext): ReadonlySet<string> {
  const files = [...Object.values(WINDOWS), 'entries/changelog.tsx'];
  return new Set(files.flatMap((file) => [...findImports(file, modules)]));
}

function findImports(file: string, modules: Rolldown.ChunkingContext): ReadonlySet<string> {
  const found = new Set([fileURLToPath(new URL(`../../app/src/${file}`, import.meta.url))]);
  // A set also walks through what is added on the way.
  for (const id of found) {
    const { importedIds = [], code } = modules.getModuleInfo(id) ?? {};
    const names = new Set(
      code
        ?.match(/import {[^}]+}/g)
        ?.join()
        .match(/\w+/g),
    );
    for (const imported of importedIds) {
      for (const needed of followIndex(imported, names, modules)) found.add(needed);
    }
  }
  return found;
}

/** The index of a package imports all of it, and a module needs only what it names. */
function followIndex(
  id: string,
  names: ReadonlySet<string>,
  modules: Rolldown.ChunkingContext,
): string[] {
  const code = (id.includes('/node_modules/') && modules.getModuleInfo(id)?.code) || '';
  const files = [...code.matchAll(/export {([^}]+)} from '([^']+)'/g)];
  if (!files.length) return [id];
  return files
    .filter(([, exported = '']) => exported.match(/\w+(?=,| *$)/g)?.some((name) => names.has(name)))
    .map(([, , file = '']) => join(id, '..', file));
}
