import { execFile } from 'node:child_process';
import { promisify } from 'node:util';
import { type NativeApp, prepareNative } from '../native/native-files';

/** The request to the helper. If the reminder's ids have changed, the marker finds it. */
export type ReminderUrlRequest = {
  id: string;
  listId?: string;
  marker: string;
  url: string;
  /** The link that was set last time. Any other link was chosen by the user, and stays. */
  previousUrl?: string;
  nativeId?: string;
};

/** `applied` tells whether the reminder has this link now. */
export type ReminderUrlAnswer = { id: string; nativeId?: string; applied: boolean; url: string };

type WriterOptions = {
  app: NativeApp;
  /** The helper's source, which a development run compiles. */
  sourcePath: string;
};

const run = promisify(execFile);

/** Sets the link of a reminder by a small program for macOS, since scripts can't. */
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
      // The program may end before it has read the whole request.
      running.child.stdin?.on('error', () => {}).end(JSON.stringify(request));
      return JSON.parse((await running).stdout);
    } catch (error) {
      const { stderr = '' } = error as { stderr?: string };
      throw new Error(stderr.trim() || 'reminders_url_save_failed');
    }
  };
}
