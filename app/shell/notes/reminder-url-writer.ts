import { execFile } from 'node:child_process';
import { existsSync, mkdirSync, statSync } from 'node:fs';
import { dirname, join } from 'node:path';
import { promisify } from 'node:util';

/** What the helper reads. The marker finds a reminder whose ids have changed. */
export type ReminderUrlRequest = {
  id: string;
  listId?: string;
  marker: string;
  url: string;
  /** That of the last time: any other one was chosen by the user, and stays. */
  previousUrl?: string;
  nativeId?: string;
};

/** `applied` tells whether the reminder has got the address. */
export type ReminderUrlAnswer = { id: string; nativeId?: string; applied: boolean; url: string };

type WriterOptions = {
  app: { isPackaged: boolean; arch: string; resources: string; caches: string };
  /** A development run compiles the helper from it. */
  sourcePath: string;
};

const run = promisify(execFile);

/** Sets the link of a reminder, which its scripts cannot, by a small program for macOS. */
export function createMacReminderURLWriter({ app, sourcePath }: WriterOptions) {
  const infoPath = sourcePath.replace(/\.swift$/, '.plist');
  const program = app.isPackaged
    ? join(app.resources, 'app.asar.unpacked', 'shell', 'native', 'reminder-url')
    : join(app.caches, 'tavrin-native', `reminder-url-${app.arch}`);
  let compiling: Promise<unknown> | null = null;

  return async (request: ReminderUrlRequest): Promise<ReminderUrlAnswer> => {
    if (!app.isPackaged && isOutdated()) {
      compiling ??= compile().finally(() => {
        compiling = null;
      });
      await compiling;
    }
    try {
      const options = { timeout: 60_000, maxBuffer: 1024 * 1024 };
      const running = run(program, [], options);
      // It may have ended before it has read everything.
      running.child.stdin?.on('error', () => {}).end(JSON.stringify(request));
      return JSON.parse((await running).stdout);
    } catch (error) {
      const { stderr = '' } = error as { stderr?: string };
      throw new Error(stderr.trim() || 'reminders_url_save_failed');
    }
  };

  function isOutdated(): boolean {
    if (!existsSync(program)) return true;
    const { mtimeMs } = statSync(program);
    return [sourcePath, infoPath].some((path) => statSync(path).mtimeMs > mtimeMs);
  }

  async function compile() {
    mkdirSync(dirname(program), { recursive: true });
    // macOS asks the user for access with the words that stand in the program itself.
    const section = ['-sectcreate', '__TEXT', '__info_plist', infoPath];
    const linked = section.flatMap((word) => ['-Xlinker', word]);
    await run('xcrun', ['swiftc', sourcePath, '-o', program, ...linked]);
  }
}
