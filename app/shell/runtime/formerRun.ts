import { execFile } from 'node:child_process';
import { join } from 'node:path';
import { setTimeout } from 'node:timers/promises';
import { promisify } from 'node:util';
import { safeReadJson, safeWriteJson } from '../files/json-files';

/** A switch of Chromium by which page storage is on disk within a second, however much was written before. */
export const STORE_SOON = 'enable-aggressive-domstorage-flushing';

const getFile = (folder: string) => join(folder, 'running-processes.json');

/** Writes down for the next start which processes use the files of page storage. */
export const noteRun = (folder: string, pids: readonly number[]) =>
  safeWriteJson(getFile(folder), pids);

/**
 * Waits until all processes of the former run have ended, and kills those that hang. If another
 * process still held the files of page storage, Chromium would take them for damaged and start with
 * empty ones.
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

/** Another program may have the same id by now, and a process that has ended may still be listed. */
async function isLeft(pid: number, program: string): Promise<boolean> {
  if (!signal(pid, 0)) return false;
  const listed = (await describe(pid)).toLowerCase();
  return listed.includes(program) && !listed.startsWith('z');
}

/** Answers whether there is such a process. */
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
