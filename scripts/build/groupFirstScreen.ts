import { join } from 'node:path';
import { fileURLToPath } from 'node:url';
import type { Plugin, Rolldown } from 'vite';
import { followImports } from './firstFiles.ts';

/**
 * Puts the code of the first screen into a few files. By default it would be split into a hundred
 * small ones, which load more slowly and compress worse.
 */
export function groupFirstScreen(): Plugin {
  let groups: ReadonlyMap<string, string> | null = null;
  let small: ReadonlySet<string> | null = null;
  const group = {
    debugName: 'first screen',
    // Each group contains all imports of its modules, or loads after the group that does.
    includeDependenciesRecursively: false,
    name(id: string, modules: Rolldown.ChunkingContext) {
      groups ??= findGroups(modules);
      // Otherwise the dashboard's styles would apply to every page that shares a file with it.
      if (id.endsWith('.css')) return null;
      return groups.get(id) ?? (id.includes('/lucide-react/') ? 'icons' : null);
    },
  };
  const later = {
    debugName: 'later parts',
    includeDependenciesRecursively: false,
    // With a lower number, a page with a single module would load much code that only others need.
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
          // These files are already there when a later part is loaded, so they need no preloading. Only
          // quick add's first file comes without them.
          resolveDependencies: (_file, files, { hostType, hostId }) =>
            hostType === 'js' && !hostId.includes('quick-add')
              ? files.filter((file) => !/(runtime|site|window)-/.test(file))
              : files,
        },
      },
    }),
  };
}

/** Assigns the first screen's modules to files, so that other pages load only what they share with it. */
function findGroups(modules: Rolldown.ChunkingContext): ReadonlyMap<string, string> {
  const dashboard = findImports('entries/main.tsx', modules);
  const standalone = findImports('entries/standalone.tsx', modules);
  const taskList = findImports('tasks/braindump/BrainDump.tsx', modules);
  const groups = new Map([
    ...[...taskList].map((id) => [id, 'task-list'] as const),
    // Without the entry itself, since a page that shared a file with it would start the dashboard.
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
 * The small windows, whose pages load anew each time they open, and the web site. Code that several
 * of them need is in the file of the last one, which loads nothing of the others.
 */
const WINDOWS = {
  settings: 'entries/settings.tsx',
  window: 'windows/quickAdd/openQuickAdd.tsx',
  field: 'entries/quickAdd.ts',
  site: '../site/runtime/i18n-static.ts',
};

/** The modules of small pages, which must not get into a file with code of larger pages. */
function findSmallPages(modules: Rolldown.ChunkingContext): ReadonlySet<string> {
  const files = [...Object.values(WINDOWS), 'entries/changelog.tsx'];
  return new Set(files.flatMap((file) => [...findImports(file, modules)]));
}

function findImports(file: string, modules: Rolldown.ChunkingContext): ReadonlySet<string> {
  const start = fileURLToPath(new URL(`../../app/src/${file}`, import.meta.url));
  return followImports([start], (id) => {
    const { importedIds = [], code } = modules.getModuleInfo(id) ?? {};
    const names = new Set(
      code
        ?.match(/import {[^}]+}/g)
        ?.join()
        .match(/\w+/g),
    );
    return importedIds.flatMap((imported) => followIndex(imported, names, modules));
  });
}

/** Instead of a package's index, which imports everything, finds the files for the imported names. */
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
