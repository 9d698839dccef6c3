import { execFile } from 'node:child_process';
import { promisify } from 'node:util';
import { type NativeApp, prepareNative } from '../native/native-files';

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
  app: NativeApp;
  /** A development run compiles the helper from it. */
  sourcePath: string;
};

const run = promisify(execFile);

/** Sets the link of a reminder, which its scripts cannot, by a small program for macOS. */
export function createMacReminderURLWriter({ app, sourcePath }: WriterOptions) {
  let preparing: Promise<string> | null = null;

  return async (request: ReminderUrlRequest): Promise<ReminderUrlAnswer> => {
    preparing ??= prepareNative(app, sourcePath).finally(() => {
      preparing = null;
    });
    const program = await preparing;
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
}
