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
 * Ticks on the trackpad, and knows the notches. Its program waits for the next tick as long as the
 * application runs: starting one each time would be felt.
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
    // It may have gone in the same moment.
    started.stdin.on('error', () => {});
    if (started.pid) helper = started;
  }

  /** Once, though each change of the displays tries it again. */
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

  /** One tick. What comes too soon after the last one is left out. */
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
