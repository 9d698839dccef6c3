/*
 * Connects desktop notes and Apple reminders to the shell. One function builds the sender that
 * turns notes into reminders, with stored receipts and a writer for links; the other builds the
 * handlers for requests from pages. The handlers reach the sender through `shell.sendDesktopNote`,
 * which they look up at each call, so they can be created before it is set.
 */
import { execFile } from 'node:child_process';
import { join } from 'node:path';
import { promisify } from 'node:util';
import type { ReminderLists } from '../../src/bridge/desktopNotes';
import type { Result } from '../../src/bridge/requests';
import { setPublicOrigin } from '../../src/records/reference/tavrin-permalinks';
import type { Handlers } from '../channels/handle-requests';
import { createSecureJsonStore } from '../files/secure-json-store';
import type { Shell } from '../main/shell';
import {
  createAppleReminderOpener,
  createAppleReminderSender,
  readAppleReminderLists,
} from './apple-reminders';
import { createDesktopNoteSender, type SendDesktopNote } from './desktop-note-sender';
import { createMacReminderURLWriter } from './reminder-url-writer';

const execute = promisify(execFile);

export function createNoteSender({
  runtime,
  files,
  taskService,
}: Pick<Shell, 'runtime' | 'files' | 'taskService'>): SendDesktopNote {
  const { application, folders, secretStorage } = runtime;
  if (!taskService) throw new Error('no_task_service');
  // Links in reminders lead to the public web application, whose address only the build knows.
  const publicOrigin: string = import.meta.env.VITE_PUBLIC_ORIGIN;
  // Without a configured address the value is undefined, which can't be parsed, so the origin is
  // left as it was instead of being set to nonsense.
  if (URL.canParse(publicOrigin)) setPublicOrigin(publicOrigin);
  const sourcePath = join(folders.application, 'shell', 'native', 'reminder-url.swift');
  const createReminder = createAppleReminderSender({
    execute,
    platform: application.platform,
    receipts: createSecureJsonStore(files.reminderReceipts, secretStorage),
    writeURL: createMacReminderURLWriter({ app: { ...application, ...folders }, sourcePath }),
  });
  return createDesktopNoteSender(taskService, { createReminder });
}

export function createNoteHandlers(shell: Pick<Shell, 'runtime' | 'sendDesktopNote'>) {
  const openReminder = createAppleReminderOpener({ execute });
  let reading: Promise<Result<ReminderLists>> | null = null;

  // While the shell has no sender, the optional call gives undefined and the page gets `not_ready`
  // as an ordinary result.
  return {
    'desktop-notes:send': (_caller, note) =>
      shell.sendDesktopNote?.(note) ?? { success: false, error: 'not_ready' },
    'desktop-notes:reminder-lists'() {
      // Reminders answers slowly, so requests that come meanwhile share one answer.
      const { platform } = shell.runtime.application;
      reading ??= readAppleReminderLists({ execute, platform }).finally(() => {
        // Cleared after success and failure alike. Otherwise one failed read would be answered for
        // good, and lists added later would not show up.
        reading = null;
      });
      return reading;
    },
    'desktop-notes:open-reminder': (_caller, id) => openReminder(id),
  } satisfies Partial<Handlers>;
}
