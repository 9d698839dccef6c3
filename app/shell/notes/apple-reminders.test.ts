/*
 * Runs the senders, readers and openers of Reminders against an in-memory imitation of that
 * application. openReminders returns an execute function that evaluates the script texts with
 * runInNewContext, so a test covers the TypeScript side and the script side together. What the
 * scripts change lands in the shared lists object, which the tests then inspect. Lost answers and
 * refusals are staged by overriding execute for single calls, and keepReceipts supplies a store
 * whose state can be read between two sends. The last table checks formatAppleReminder by itself.
 */
import { setImmediate } from 'node:timers/promises';
import { runInNewContext } from 'node:vm';
import { expect, test, vi } from 'vitest';
import {
  createAppleReminderOpener,
  createAppleReminderSender,
  readAppleReminderLists,
} from './apple-reminders';
import { formatAppleReminder } from './format-apple-reminder';

type Fields = { id: string; name: string; body: string | null; dueDate?: Date };
type Lists = Record<string, Fields[]>;

/** Plays Reminders as macOS shows it to scripts, and the program that runs the scripts. */
function openReminders(lists: Lists = { inbox: [] }) {
  // Holds the ids that were shown and the call that activates in one array, so a test can check
  // their order too.
  const shown: string[] = [];
  // Wraps a record of `lists` without copying it: an assignment such as `reminder.body = ...` in a
  // script changes the stored record at once.
  const toReminder = (fields: Fields) =>
    Object.defineProperties(
      { exists: () => true, fields },
      Object.fromEntries(
        (['id', 'name', 'body'] as const).map((name) => [
          name,
          {
            // Reading gives a function and writing takes a plain value, because the scripts call
            // `known.body()` but assign through Object.assign.
            get: () => () => fields[name],
            set: (value: string) => {
              fields[name] = value;
            },
          },
        ]),
      ),
    );
  // An unknown id still gives a list object, and only its exists() tells that it is gone. The
  // scripts have to ask before they use it.
  const toList = (id: string) => ({
    id: () => id,
    exists: () => id in lists,
    reminders: {
      // Filters by text in the notes if `body` is given, otherwise by id. Notes that are null
      // match no text.
      whose:
        ({ id: wanted, body }: { id?: string; body?: { _contains: string } }) =>
        () =>
          (lists[id] ?? [])
            .filter((fields) =>
              body ? fields.body?.includes(body._contains) : fields.id === wanted,
            )
            .map(toReminder),
      // Stores the bare fields, not the wrapper, so the tests compare plain records.
      push: ({ fields }: { fields: Fields }) => lists[id]?.push(fields),
    },
  });
  const application = {
    // The first key counts as the default list.
    defaultList: () => toList(Object.keys(lists)[0] ?? ''),
    lists: {
      byId: toList,
      id: () => Object.keys(lists),
      name: () => Object.keys(lists).map((id) => id.toUpperCase()),
    },
    // Claims `work` alone, so a list such as `inbox` has no account and is reported with an empty
    // account name.
    accounts: () => [{ name: () => 'Cloud', lists: { id: () => ['work'] } }],
    reminders: {
      byId(id: string) {
        const fields = Object.values(lists)
          .flat()
          .find((fields) => fields.id === id);
        return fields ? toReminder(fields) : { exists: () => false };
      },
    },
    Reminder: (fields: Fields) =>
      toReminder({ ...fields, id: `x-apple-reminder://${Object.values(lists).flat().length + 1}` }),
    show: (reminder: { id: () => string }) => shown.push(reminder.id()),
    activate: () => shown.push('in front'),
  };
  const execute = vi.fn(async (_program: string, words: string[], _options: object) => {
    // Skips `-l`, `JavaScript` and `-e`. What remains is the script, the `--` that is passed over,
    // and the JSON argument.
    const [script = '', , given] = words.slice(3);
    const context = { Application: () => application, given };
    try {
      // The script only defines `run`, so a call is appended to it. The line break at the end has
      // to be trimmed by the caller.
      return { stdout: `${runInNewContext(`${script}; run([given])`, context)}\n` };
    } catch (error) {
      // An error thrown in a script arrives wrapped, as in `execution error: Error:
      // reminders_list_missing (-2700)`, so the sender has to find its code within the text.
      const stderr = `execution error: ${error} (-2700)`;
      const cmd = words.join(' ');
      // The message repeats the whole command, including the user's text. With `cmd` set,
      // readFailure looks at `stderr` alone.
      throw Object.assign(new Error(`Command failed: ${cmd}\n${stderr}`), { cmd, stderr });
    }
  });
  return { lists, shown, execute };
}

const platform = 'darwin';
const MARKER = 'tavrin://desktop-note/desktop-note-a#source';

function keepReceipts() {
  const kept: { state: Record<string, unknown> } = { state: {} };
  const save = async (state: Record<string, unknown>) => {
    // Puts the change off by one turn, so a sender that doesn't wait for save would go on with the
    // old state.
    await setImmediate();
    kept.state = state;
  };
  return { kept, receipts: { load: async () => kept.state, save } };
}

test('a task becomes one reminder, whatever it says and however often it is sent', async () => {
  const { lists, execute } = openReminders({ inbox: [], 'work"': [] });
  const send = createAppleReminderSender({ execute, platform });
  const task = {
    id: 'desktop-note-a',
    text: 'Say "hi" to $(Anna)\nAt the door',
    listId: 'work"',
    dueDate: '2026-09-16',
    subtasks: [{ text: 'Ring', done: true, dueDate: new Date('2026-09-16T08:05').toISOString() }],
  };
  // Both sends start before either has finished. The second has to wait, and then finds the
  // reminder by the id in the receipt, as the marker is already gone from the notes.
  const [first, second] = await Promise.all([send(task), send(task)]);
  expect(second).toEqual(first);
  expect(lists).toMatchObject({
    inbox: [],
    'work"': [
      {
        id: first?.task.id,
        name: 'Say "hi" to $(Anna)',
        body: 'At the door\n\n  ☑ Ring  2026-09-16 08:05',
      },
    ],
  });
  // A date without a time has to mean midnight where the user is, not midnight in UTC.
  expect(lists['work"']?.[0]?.dueDate).toEqual(new Date('2026-09-16T00:00'));
  // The fourth word is the script. The user's text may appear only in the argument after it.
  for (const [, [, , , script]] of execute.mock.calls) expect(script).not.toContain('Anna');
});

test('a reminder whose first answer was lost is found by its marker, and the marker then goes', async () => {
  const { lists, execute } = openReminders({ inbox: [] });
  const { kept, receipts } = keepReceipts();
  const send = createAppleReminderSender({ execute, platform, receipts });
  const task = { id: 'desktop-note-a', text: 'Tea' };
  const run = execute.getMockImplementation();
  // Runs the script, so the reminder is made, but drops its answer. No id is known then, and no
  // receipt can be saved.
  execute.mockImplementationOnce(async (...given) => {
    await run?.(...given);
    return { stdout: '' };
  });
  await expect(send(task)).rejects.toThrow('reminders_empty_result');
  expect(kept.state).toEqual({});
  // The search now works and finds the reminder by its marker, but the cleanup after it gives an
  // empty answer.
  execute.mockImplementationOnce(run as never).mockResolvedValueOnce({ stdout: '' });
  await expect(send(task)).rejects.toThrow('reminders_cleanup_failed');
  const id = lists.inbox?.[0]?.id;
  // The receipt was saved before the cleanup failed. Its key holds null as no list was asked for,
  // while its listId names the default list that the script used.
  expect(kept.state).toEqual({ '["desktop-note-a",null]': { id, listId: 'inbox' } });
  expect(lists.inbox).toMatchObject([{ body: MARKER }]);

  const [reminder] = lists.inbox ?? [];
  // The user has written above the marker meanwhile. Cleanup takes out the marker's line and the
  // line breaks left at the end, but keeps the two leading spaces.
  if (reminder) reminder.body = `  ☐ Mine\n\n${MARKER}\n`;
  await expect(send(task)).resolves.toEqual({ task: { id } });
  expect(lists.inbox).toMatchObject([{ name: 'Tea', body: '  ☐ Mine' }]);
});

test('a link gets its own field, and stands in the notes until that works', async () => {
  const { lists, execute } = openReminders();
  const { kept, receipts } = keepReceipts();
  const writeURL = vi.fn().mockRejectedValueOnce(new Error('reminders_access_denied'));
  const send = createAppleReminderSender({ execute, platform, receipts, writeURL });
  const task = { id: 'desktop-note-a', text: 'Read\nhttps://a.example/x\nhttps://b.example/' };
  await expect(send(task)).rejects.toThrow('reminders_access_denied');
  // The send was rejected, yet the notes are in order: the marker is gone and the link is
  // readable, because the cleanup runs before the failure is passed on.
  expect(lists.inbox).toMatchObject([{ body: 'https://b.example/\n\nhttps://a.example/x' }]);

  writeURL.mockResolvedValueOnce({ applied: true, nativeId: 'native' });
  const { task: sent } = await send(task);
  expect(writeURL).toHaveBeenLastCalledWith({
    id: sent.id,
    listId: 'inbox',
    marker: MARKER,
    url: 'https://a.example/x',
  });
  expect(lists.inbox).toMatchObject([{ body: 'https://b.example/' }]);
  // With a nativeId in the receipt, a later send no longer asks for the marker to be put back.
  const receipt = { id: sent.id, listId: 'inbox', url: 'https://a.example/x', nativeId: 'native' };
  expect(kept.state).toEqual({ '["desktop-note-a",null]': receipt });
});

test.each([
  ['a list that is gone', {}, 'reminders_list_missing'],
  [
    'a refusal',
    { stderr: 'Not authorized to send Apple events (-1743)' },
    'reminders_permission_denied',
  ],
  ['the number of a room', { cmd: 'osascript Room 1743', stderr: 'Time is up' }, 'Time is up'],
])(
  '%s is told as what it is, and nothing gets into another list',
  async (_case, failure, reason) => {
    const { lists, execute } = openReminders();
    const send = createAppleReminderSender({ execute, platform });
    // The first row has no stderr, so there the real script runs and finds by itself that the list
    // is missing.
    if ('stderr' in failure) execute.mockRejectedValueOnce(Object.assign(new Error('x'), failure));
    const task = { id: 'desktop-note-a', text: 'Room 1743', listId: 'gone' };
    await expect(send(task)).rejects.toThrow(reason);
    // A failure in the first script ends the send: no cleanup follows, and no second try with the
    // default list.
    expect(execute).toHaveBeenCalledOnce();
    expect(lists.inbox).toEqual([]);
  },
);

test('lists are read and reminders opened on macOS, and refused elsewhere', async () => {
  const { shown, execute } = openReminders({
    inbox: [],
    work: [{ id: 'r"1', name: '', body: null }],
  });
  await expect(readAppleReminderLists({ execute, platform })).resolves.toEqual({
    success: true,
    defaultId: 'inbox',
    lists: [
      { id: 'inbox', name: 'INBOX', account: '' },
      { id: 'work', name: 'WORK', account: 'Cloud' },
    ],
  });
  const open = createAppleReminderOpener({ execute });
  await expect(open('r"1')).resolves.toEqual({ success: true });
  expect(shown).toEqual(['r"1', 'in front']);
  // The script's own error, reminder_missing, is not passed on; the opener answers with one
  // general code.
  await expect(open('gone')).resolves.toEqual({ success: false, error: 'reminder_open_failed' });
  await expect(open(' ')).resolves.toEqual({ success: false, error: 'invalid_reminder' });

  // Forgets the recorded calls but keeps the implementation, so the last expectation counts calls
  // from here on.
  execute.mockClear();
  const elsewhere = { execute, platform: 'linux' } as const;
  const refused = { success: false, error: 'reminders_unavailable' };
  await expect(readAppleReminderLists(elsewhere)).resolves.toEqual(refused);
  const send = createAppleReminderSender(elsewhere);
  await expect(send({ id: 'a', text: 'a' })).rejects.toThrow('reminders_unavailable');
  expect(execute).not.toHaveBeenCalled();
});

/**
 * Has 53 characters and no full stop. Its first 40 end exactly with `has`, which is where the
 * shortened title breaks off.
 */
const LONG = 'and all the other things that nobody has ever counted';

// Each row holds a name, a task and the fields to compare. The full stop in 3.50 must not end the
// title, since a digit follows it. The cups take two UTF-16 units each, so a cut by units would
// keep 20 of them instead of 40.
test.each<[string, Parameters<typeof formatAppleReminder>[0], object]>([
  [
    'marks and links',
    {
      text: '# **[阅读 资料](tavrin://board/source)**\n补充说明',
      notes: '[官网](https://a.example)',
    },
    {
      title: '阅读 资料',
      url: 'https://tavrin.example/board/source',
      body: '补充说明\n\n官网\n\nhttps://a.example/',
    },
  ],
  ['a long first sentence', { text: `Pay 3.50 to Anna. ${LONG}` }, { title: 'Pay 3.50 to Anna.' }],
  [
    'no sentence',
    { text: LONG },
    { title: 'and all the other things that nobody has…', body: LONG },
  ],
  [
    'a label of two lines',
    { text: `[${LONG}\nsecond](/board/a)` },
    { url: 'https://tavrin.example/board/a', body: `${LONG}\nsecond` },
  ],
  [
    'addresses with marks in them',
    { text: 'Read __this__\nSee https://a.example/__init__.py now\n[x](mailto:a@b.example)' },
    { title: 'Read this', body: 'See https://a.example/__init__.py now\nx' },
  ],
  ['letters of two units', { text: '🍵'.repeat(41) }, { title: `${'🍵'.repeat(40)}…` }],
])('%s become what Reminders can show', (_case, task, reminder) => {
  expect(formatAppleReminder(task)).toMatchObject(reminder);
});
