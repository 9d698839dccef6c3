import { execFile } from 'node:child_process';
import { join } from 'node:path';
import { setTimeout } from 'node:timers/promises';
import { promisify } from 'node:util';
import { safeReadJson, safeWriteJson } from '../files/json-files';

/** As a switch of Chromium: page storage is on disk within a second, however much was written before. */
export const STORE_SOON = 'enable-aggressive-domstorage-flushing';

const getFile = (folder: string) => join(folder, 'running-processes.json');

/** Notes for the next start which processes use the files of page storage. */
export const noteRun = (folder: string, pids: readonly number[]) =>
  safeWriteJson(getFile(folder), pids);

/**
 * Chromium takes page storage for damaged when another process still holds its files, and begins an
 * empty one in its place. So nothing of the former run may live when the first page opens: what is
 * ending is waited for, and what hangs is ended.
 */
export async function waitForFormerRun(folder: string, program: string): Promise<void> {
  const noted = safeReadJson(getFile(folder), []);
  const pids = Array.isArray(noted) ? noted.filter(Number.isInteger) : [];
  await Promise.all(pids.map((pid) => waitForEnd(pid, program)));
}

async function waitForEnd(pid: number, program: string) {
  for (let waited = 0; waited < 2 * LONGEST_END_MS; waited += LOOK_EVERY_MS) {
    if (!(await isLeft(pid, program))) return;
    if (waited === LONGEST_END_MS) signal(pid, 'SIGKILL');
    await setTimeout(LOOK_EVERY_MS);
  }
}

const LONGEST_END_MS = 10_000;
const LOOK_EVERY_MS = 100;

/** Another program may have got the number since, and one that has ended may still be listed. */
async function isLeft(pid: number, program: string): Promise<boolean> {
  if (!signal(pid, 0)) return false;
  const listed = (await describe(pid)).toLowerCase();
  return listed.includes(program) && !listed.startsWith('z');
}

/** Answers whether anybody was there to get it. */
function signal(pid: number, name: 0 | 'SIGKILL'): boolean {
  try {
    return process.kill(pid, name);
  } catch {
    return false;
  }
}

async function describe(pid: number): Promise<string> {
  const [command, ...options] =
    process.platform === 'win32'
      ? (['tasklist', '/nh', '/fi', `pid eq ${pid}`] as const)
      : (['ps', '-o', 'stat=', '-o', 'comm=', '-p', String(pid)] as const);
  try {
    return (await promisify(execFile)(command, options)).stdout.trim();
  } catch {
    return '';
  }
}
