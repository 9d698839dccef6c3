/*
 * Checks the project's own lint rules by running Biome on small files that break them or just keep
 * within them. The files are written to a temporary folder under the paths they would have in the
 * project, since the rules depend on the path. The report is then searched for each file's
 * complaint.
 */
import { spawnSync } from 'node:child_process';
import { mkdirSync, mkdtempSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { dirname, join } from 'node:path';
import { expect, test } from 'vitest';

/**
 * A case without `complaint` must pass, and marks where a rule ends: `_shared` may be imported
 * from the backend, `tasks-api` may not. The files that the code imports are not created.
 * `app/shell/storage/a.ts` also clears the storage, yet only its import is reported.
 */
const CASES: Record<string, { code: string; complaint?: string }> = {
  'app/src/board/a.ts': {
    code: `import '../../shell/main';`,
    complaint: 'Pages never import from the shell',
  },
  'app/src/records/a.ts': {
    code: `import '../../supabase/functions/tasks-api/b';`,
    complaint: 'Of the backend',
  },
  'app/src/records/b.ts': { code: `import '../../supabase/functions/_shared/b';` },
  'app/shell/storage/a.ts': {
    code: `import '../../src/tasks/b';\nwindow.localStorage.clear();`,
    complaint: 'share only',
  },
  'app/supabase/a.ts': { code: `import '../src/sync/b';`, complaint: 'share only' },
  'app/site/a.ts': { code: `import '../src/tasks/b';`, complaint: 'none of its features' },
  'app/src/utils/a.ts': { code: `import './b';`, complaint: 'A utils module imports nothing' },
  'app/src/ui/a.ts': { code: `import '../tasks/b';`, complaint: 'know no feature' },
  'app/src/ui/b.ts': { code: `import('../tasks/b');`, complaint: 'know no feature' },
  'app/src/content/a.ts': { code: `import '../board/b';`, complaint: 'know no feature' },
  'app/src/windows/a.ts': { code: `import '../tasks/b';`, complaint: 'opens at once' },
  'app/src/tasks/a.ts': { code: 'window.localStorage.clear();', complaint: 'useStickyState' },
  'app/src/tasks/b.ts': { code: `export const look = 'm-1 z-10';`, complaint: 'Take the layer' },
  'app/src/tools/a.ts': {
    code: 'export const updatedAt = new Date().toISOString();',
    complaint: 'stampAfter',
  },
  'app/src/tools/b.ts': {
    code: 'export const edit = (menu: object, now: string) => ({ ...menu, updatedAt: now });',
    complaint: 'stampAfter',
  },
  'app/src/tasks/c.ts': { code: `import '../ui/a';\nexport const look = 'z-(--layer-menu)';` },
};

test('the lint reports forbidden imports, direct use of storage, wrong times and free z-indexes', () => {
  const folder = mkdtempSync(join(tmpdir(), 'tavrin-lint-'));
  for (const [file, { code }] of Object.entries(CASES)) {
    mkdirSync(dirname(join(folder, file)), { recursive: true });
    writeFileSync(join(folder, file), code);
  }
  // The configuration comes from the working directory, so the test has to run from the project's
  // root.
  const options = `--config-path=${process.cwd()} --vcs-enabled=false --reporter=github`;
  const { stdout } = spawnSync(`npx biome lint ${options} ${folder}`, {
    shell: true,
    encoding: 'utf8',
  });
  // Comes before the checks, so a failed one leaves no folder behind.
  rmSync(folder, { recursive: true });

  for (const [file, { complaint }] of Object.entries(CASES)) {
    // The reporter writes a finding on one line, where a comma follows the path. Comparing the
    // whole list means that a second finding in a file fails the test too.
    const found = stdout.split('\n').filter((line) => line.includes(`${file},`));
    expect(found).toEqual(complaint ? [expect.stringContaining(complaint)] : []);
  }
});
