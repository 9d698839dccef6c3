/*
 * Turns tasks into reminders by running JavaScript through osascript, and also reads the lists and
 * opens a reminder that way. A send loads the receipts, formats the task, finds or makes the
 * reminder, saves its id, sets its link if there is one, and finally cleans its notes. Receipt and
 * marker complement each other: the marker identifies the reminder until its id is saved, and the
 * receipt does so afterwards. The order of these steps is what makes a failed send repeatable.
 */
import type { ReminderLists } from '../../src/bridge/desktopNotes';
import type { Result } from '../../src/bridge/requests';
import { isRecord } from '../../src/utils/isRecord';
import type { ReminderTask } from './desktop-note-sender';
import { formatAppleReminder } from './format-apple-reminder';
import {
  openReminderScript,
  type ReminderCleanup,
  reminderCleanupScript,
  reminderListsScript,
  reminderScript,
  type WantedReminder,
} from './reminder-scripts';
import type { ReminderUrlAnswer, ReminderUrlRequest } from './reminder-url-writer';

type Execute = (
  program: string,
  given: string[],
  options: { timeout: number; maxBuffer: number },
) => Promise<{ stdout: string }>;

/** The reminder that was made of a task, and its list. */
type ReminderReceipt = { id: string; listId?: string; url?: string; nativeId?: string };

/** Both functions may answer with a promise. */
type Receipts = { load: () => unknown; save: (receipts: Record<string, unknown>) => unknown };

type SenderDeps = {
  execute: Execute;
  platform: NodeJS.Platform;
  /** Without a store, receipts are kept only while the application runs. */
  receipts?: Receipts;
  writeURL?: (request: ReminderUrlRequest) => Promise<ReminderUrlAnswer>;
};

/**
 * Makes exactly one reminder of each task, also if the task is sent again because an answer got
 * lost. Tasks are sent one after the other: two at once could both find no reminder, and both make
 * one.
 */
export function createAppleReminderSender({
  execute,
  platform,
  receipts = keepInMemory(),
  writeURL,
}: SenderDeps) {
  // The end of the queue. Each new send is chained to it and then takes its place.
  let last: Promise<unknown> = Promise.resolve();

  return (task: ReminderTask): Promise<{ task: { id: string } }> => {
    const sent = last.then(() => send(task));
    // The queue goes on after a failure, since this copy swallows it. The caller still sees the
    // rejection through `sent`.
    last = sent.catch(() => {});
    return sent;
  };

  async function send(task: ReminderTask) {
    if (platform !== 'darwin') throw new Error('reminders_unavailable');
    // The same task may have one reminder per list: `["a",null]` and `["a","work"]` are separate
    // receipts.
    const key = JSON.stringify([task.id, task.listId ?? null]);
    const stored = await receipts.load();
    const known = isRecord(stored) ? stored : {};
    const receipt = (known[key] ?? {}) as Partial<ReminderReceipt>;
    try {
      // Each save writes the receipts loaded above plus this one. That loses nothing among this
      // sender's tasks, because no other send runs in between.
      const id = await deliver(task, receipt, (change) =>
        receipts.save({ ...known, [key]: change }),
      );
      return { task: { id } };
    } catch (error) {
      // Throws a new error that carries just the reason, as the original message may contain the
      // command line with the user's text.
      throw new Error(readFailure(error) || 'reminders_failed');
    }
  }

  async function deliver(
    task: ReminderTask,
    receipt: Partial<ReminderReceipt>,
    save: (receipt: ReminderReceipt) => unknown,
  ): Promise<string> {
    const marker = `tavrin://desktop-note/${task.id}#source`;
    const { title, url, body } = formatAppleReminder(task);
    // needsURL makes the script put a missing marker back into the notes while no nativeId is
    // known, because the request to writeURL names that marker.
    const found = await findOrCreate({
      title,
      body: [body, marker].filter(Boolean).join('\n\n'),
      marker,
      existingId: receipt.id,
      needsURL: url && !receipt.nativeId ? true : undefined,
      legacyTitle: task.text.trim().split(/\r?\n/, 1)[0] ?? '',
      dueDate: task.dueDate ?? undefined,
      listId: task.listId,
    });
    // Saved before anything else can fail: from now on, the reminder is found by its id.
    await save({ ...receipt, ...found });

    const cleanup: ReminderCleanup = { ...found, marker };
    let failure: unknown;
    if (url) {
      try {
        const { url: previousUrl, nativeId } = receipt;
        const answer = await setLink({ ...found, marker, url, previousUrl, nativeId });
        if (answer.applied) {
          // A nativeId is stored only if the answer has one. The link itself goes into the receipt
          // too, and reaches the next request as previousUrl.
          await save({ ...found, url, ...(answer.nativeId && { nativeId: answer.nativeId }) });
          cleanup.url = url;
        }
      } catch (error) {
        // Held back until the cleanup has run, so that the link gets into the notes and the marker
        // out of them before the send is rejected.
        failure = error;
        cleanup.fallbackUrl = url;
      }
    }
    const cleaned = await runScript(execute, reminderCleanupScript, cleanup);
    // An empty or different answer counts as failure. The receipt is already saved, so another
    // send finds the reminder by its id.
    if (cleaned !== found.id) throw new Error('reminders_cleanup_failed');
    if (failure) throw failure;
    return found.id;
  }

  async function findOrCreate(wanted: WantedReminder): Promise<ReminderReceipt> {
    const answer = await runScript(execute, reminderScript, wanted);
    // Accepts a JSON object as well as a bare id. An empty output takes the second way and is
    // refused below for its empty id.
    const found = answer.startsWith('{')
      ? JSON.parse(answer)
      : { id: answer, listId: wanted.listId };
    if (!found.id) throw new Error('reminders_empty_result');
    return { id: found.id, listId: found.listId };
  }

  function setLink(request: ReminderUrlRequest) {
    // Thrown inside the try block of deliver, so without a writer the link goes into the notes and
    // the send then rejects with this code.
    if (!writeURL) throw new Error('reminders_url_unavailable');
    return writeURL(request);
  }
}

export async function readAppleReminderLists({
  execute,
  platform,
}: Pick<SenderDeps, 'execute' | 'platform'>): Promise<Result<ReminderLists>> {
  if (platform !== 'darwin') return { success: false, error: 'reminders_unavailable' };
  try {
    const { defaultId, lists } = JSON.parse(await runScript(execute, reminderListsScript, null));
    if (!Array.isArray(lists)) throw new Error('reminders_lists_failed');
    return { success: true, defaultId: defaultId ?? null, lists };
  } catch (error) {
    // Tells a denied permission apart from the rest, and reports other failures, unreadable JSON
    // included, under one code.
    const isDenied = readFailure(error) === PERMISSION_DENIED;
    return { success: false, error: isDenied ? PERMISSION_DENIED : 'reminders_lists_failed' };
  }
}

/** Shows a reminder in the application Reminders. */
export function createAppleReminderOpener({ execute }: Pick<SenderDeps, 'execute'>) {
  return async (id: unknown): Promise<Result> => {
    // The id comes in as unknown, so its type, content and length are checked before a program is
    // started.
    if (typeof id !== 'string' || !id.trim() || id.length > 1024) {
      return { success: false, error: 'invalid_reminder' };
    }
    try {
      await runScript(execute, openReminderScript, id, 15_000);
      return { success: true };
    } catch {
      return { success: false, error: 'reminder_open_failed' };
    }
  };
}

async function runScript(execute: Execute, script: string, given: unknown, timeout = 30_000) {
  // The user's data travels as one JSON word after `--`. It is an element of an array, so quotes
  // in it need no escaping here.
  const words = ['-l', 'JavaScript', '-e', script, '--', JSON.stringify(given)];
  const options = { timeout, maxBuffer: 1024 * 1024 };
  const { stdout } = await execute('/usr/bin/osascript', words, options);
  return stdout.trim();
}

const PERMISSION_DENIED = 'reminders_permission_denied';

function readFailure(error: unknown): string {
  const { cmd, stderr, message } = error as Error & { cmd?: string; stderr?: string };
  // The error's message repeats the command line, which holds the user's own words.
  const reason = (cmd ? stderr : stderr || message)?.trim() ?? '';
  // The code may stand within a longer text, as in `Not authorized to send Apple events (-1743)`.
  // Such a number in a task's text can't match here when `cmd` is set.
  if (/1743|not authorized|not permitted/i.test(reason)) return PERMISSION_DENIED;
  return reason.includes('reminders_list_missing') ? 'reminders_list_missing' : reason;
}

function keepInMemory(): Receipts {
  let kept = {};
  return {
    load: () => kept,
    save(receipts) {
      kept = receipts;
    },
  };
}
