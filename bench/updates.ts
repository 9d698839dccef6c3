/*
 * Builds the pages a second time with one small change, packs the old and the new build into
 * archives, and has a release made from the pair. Five runs then time the updater as it checks and
 * prepares the change, each beside a download of the gzipped new archive. Both sides use the same
 * slowed fetch, so the times compare. A last row sets the bytes of the release against those of
 * the whole. The old pages must already be in `app/dist`, as nothing here builds them.
 */
import { mkdtempSync, readdirSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { setTimeout } from 'node:timers/promises';
import { gzipSync } from 'node:zlib';
import { build, type Plugin } from 'vite';
import { downloadDelta } from '../app/shell/updates/delta-download';
import { digest } from '../app/shell/updates/delta-protocol';
import { createDeltaUpdater, type DeltaUpdate } from '../app/shell/updates/desktop-delta-updater';
import { createRelease } from '../dev/updates/createRelease';
import type { Row } from './rows';

const ARCHIVE = 'Contents/Resources/app.asar';
const NEXT_PAGES = '.cache/bench-next';
/** The speed of a common home connection. */
const BYTES_PER_MS = 2000;

/** Compares a small update with a download of the whole application, both without Electron. */
export async function updates(): Promise<Row[]> {
  // Vite takes this path from its own root, one folder down, while `packPages` reads from the
  // working directory. The folder lies outside that root, so emptying must be asked for; files
  // left from an earlier build would end up in the archive.
  const output = { outDir: join('..', NEXT_PAGES), emptyOutDir: true };
  await build({ logLevel: 'warn', plugins: [repair()], build: output });
  const folder = mkdtempSync(join(tmpdir(), 'tavrin-updates-'));
  const next = packPages(NEXT_PAGES);
  const { app, release, server, config } = await createRelease({
    folder,
    files: { [ARCHIVE]: packPages('app/dist') },
    changes: { [ARCHIVE]: next },
  });
  const whole = gzipSync(next);
  // Lies among the release files so that the same server hands it out. The size count below has to
  // leave it out again.
  writeFileSync(join(release, 'whole.gz'), whole);

  const rows: Row[] = [];
  for (let run = 0; run < 5; run++) {
    // Each run gets its own cache folder, so it cannot find what an earlier run stored.
    const updater = createDeltaUpdater({
      config,
      cache: join(folder, `cache-${run}`),
      appPath: app,
      helperSource: join(app, 'Contents/Resources/shell/repair/delta-helper'),
      fetcher: fetchSlowly,
    });
    const measured = await time(async () => {
      await updater.prepare((await updater.check()) as DeltaUpdate);
    });
    const goal = await time(() =>
      downloadDelta({
        url: `${server.address}whole.gz`,
        file: join(folder, `whole-${run}.gz`),
        size: whole.length,
        sha256: digest(whole),
        fetcher: fetchSlowly,
      }),
    );
    rows.push({ what: 'a repair arrives, or all of it', measured, goal });
  }
  const sent = readdirSync(release).filter((name) => name !== 'whole.gz');
  // Adds up every file of the release except the whole archive, in bytes; the row divides by 1000
  // for kB.
  const size = sent.reduce((sum, name) => sum + readFileSync(join(release, name)).length, 0);
  rows.push({
    what: 'sent for it, or for all of it',
    measured: size / 1000,
    goal: whole.length / 1000,
    unit: 'kB',
  });
  server.close();
  rmSync(folder, { recursive: true });
  return rows;
}

/** Changes a rule that most files of the pages depend on. */
const repair = (): Plugin => ({
  name: 'tavrin-repair',
  // Writing to a global is a side effect, so the bundler keeps the line although nothing reads it.
  transform: (code, id) =>
    id.endsWith('/utils/urlUtils.ts') ? `${code}\nglobalThis.isRepaired = true;` : undefined,
});

/** Joins all files one after the other, like the archive of an installed application. */
function packPages(folder: string): Buffer {
  // Both builds need the same order, or equal files would sit at different places and the archives
  // would differ by more than the change.
  const files = readdirSync(folder, { recursive: true, withFileTypes: true })
    .filter((found) => found.isFile())
    .map(({ parentPath, name }) => join(parentPath, name))
    .sort();
  return Buffer.concat(files.map((file) => readFileSync(file)));
}

const fetchSlowly: typeof fetch = async (...request) => {
  const response = await fetch(...request);
  // Waits for as long as the body would travel: 1,000,000 bytes take 500 ms. Without the header
  // the wait is 0.
  await setTimeout(Number(response.headers.get('content-length')) / BYTES_PER_MS);
  return response;
};

async function time(work: () => Promise<unknown>): Promise<number> {
  const start = performance.now();
  await work();
  return performance.now() - start;
}
