import { type ChildProcessByStdio, execFile, spawn } from 'node:child_process';
import type { Writable } from 'node:stream';
import { promisify } from 'node:util';
import type { Application } from '../runtime/desktopRuntime';
import type { LogDesktop } from '../texts/desktop-log';
import { type NativeApp, prepareNative } from './native-files';

type HapticsOptions = {
  app: NativeApp & Pick<Application, 'platform'>;
  sourcePath: string;
  logger?: LogDesktop;
};

const LEAST_PAUSE_MS = 60;
const LONGEST_ANSWER_MS = 3000;

const run = promisify(execFile);

/**
 * Makes the trackpad tick, and reads the sizes of the notches. The helper program keeps running and
 * waits for the next tick, since starting it each time would take noticeably long.
 */
export function createMacHaptics({ app, sourcePath, logger }: HapticsOptions) {
  let program = '';
  let helper: ChildProcessByStdio<Writable, null, null> | null = null;
  let preparing: Promise<void> | null = null;
  let lastTick = Number.NEGATIVE_INFINITY;
  let hasWarned = false;
  let isDisposed = false;

  async function prepare() {
    if (app.platform !== 'darwin' || isDisposed || helper) return;
    preparing ??= start()
      .catch(warn)
      .finally(() => {
        preparing = null;
      });
    await preparing;
  }

  async function start() {
    program = await prepareNative(app, sourcePath);
    if (isDisposed) return;
    const started = spawn(program, { stdio: ['pipe', 'ignore', 'ignore'] });
    started.on('error', warn);
    started.on('exit', () => {
      if (helper === started) helper = null;
    });
    // The helper may have ended in the meantime.
    started.stdin.on('error', () => {});
    if (started.pid) helper = started;
  }

  /** Logs only the first failure, although each change of the displays tries again. */
  function warn({ message }: Error) {
    if (!hasWarned) logger?.('warn', 'Native haptic feedback unavailable', { message });
    hasWarned = true;
  }

  async function displayLayouts(): Promise<unknown> {
    await prepare();
    if (!helper) return [];
    try {
      const { stdout } = await run(program, ['--displays'], { timeout: LONGEST_ANSWER_MS });
      return JSON.parse(stdout);
    } catch {
      return [];
    }
  }

  /** Makes the trackpad tick once, unless it has ticked a moment before. */
  function selection() {
    const now = performance.now();
    if (!helper?.stdin.writable || helper.killed || now - lastTick < LEAST_PAUSE_MS) return;
    lastTick = now;
    helper.stdin.write('selection\n');
  }

  function dispose() {
    isDisposed = true;
    helper?.stdin.end();
    helper?.kill();
    helper = null;
  }

  return { prepare, displayLayouts, selection, dispose };
}
