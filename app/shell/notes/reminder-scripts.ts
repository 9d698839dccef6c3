/** The part of Reminders that the scripts use, as the script runner of macOS shows it. */
type Reminder = { id: () => string; name: () => string; body: () => string | null };
type ReminderList = {
  id: () => string;
  exists: () => boolean;
  reminders: { whose: (filter: object) => () => Reminder[]; push: (reminder: Reminder) => void };
};
type Reminders = {
  defaultList: () => ReminderList;
  lists: { byId: (id: string) => ReminderList; id: () => string[]; name: () => string[] };
  accounts: () => { name: () => string; lists: { id: () => string[] } }[];
  reminders: { byId: (id: string) => Reminder & { exists: () => boolean } };
  Reminder: (fields: object) => Reminder;
  show: (reminder: Reminder) => void;
  activate: () => void;
};

/**
 * Builds a script that is the same for every reminder. What the user has written is handed over as
 * its one argument, and never becomes part of the code.
 */
const buildScript = (run: (app: Reminders, given: never) => string) =>
  `function run([given]) { return (${run})(Application('Reminders'), JSON.parse(given)); }`;

export type WantedReminder = {
  title: string;
  body: string;
  /** A line in the notes by which the reminder is found until its id has been saved. */
  marker: string;
  existingId?: string;
  /** Set as long as the reminder's link is missing. Until then, the marker has to stay in the notes. */
  needsURL?: true;
  legacyTitle: string;
  dueDate?: string;
  listId?: string;
};

/** Finds the reminder or makes it, and answers its id and that of its list. */
export const reminderScript = buildScript((app, wanted: WantedReminder) => {
  const { title, body, marker, existingId, needsURL, legacyTitle, dueDate, listId } = wanted;
  const list = listId ? app.lists.byId(listId) : app.defaultList();
  if (!list.exists()) throw new Error('reminders_list_missing');
  const find = (filter: object) => list.reminders.whose(filter)()[0];
  const known =
    (existingId && find({ id: existingId })) || find({ body: { _contains: marker } }) || null;

  if (known) {
    const notes = known.body() || '';
    // An older version made the reminder like this, and nobody has changed it since.
    if (!existingId && known.name() === legacyTitle && notes.trim() === marker) {
      Object.assign(known, { name: title, body });
    } else if (needsURL && !notes.split('\n').includes(marker)) {
      Object.assign(known, { body: notes ? `${notes}\n\n${marker}` : marker });
    }
    return JSON.stringify({ id: known.id(), listId: list.id() });
  }

  // A date without a time would be read as midnight in UTC.
  const due = dueDate && new Date(/T/.test(dueDate) ? dueDate : `${dueDate}T00:00`);
  const reminder = app.Reminder({ name: title, body, ...(due && { dueDate: due }) });
  list.reminders.push(reminder);
  return JSON.stringify({ id: reminder.id(), listId: list.id() });
});

export type ReminderCleanup = {
  id: string;
  listId?: string;
  marker: string;
  /** A link that now has a field of its own, and is taken out of the notes. */
  url?: string;
  /** A link that could not get its own field, and is added to the notes. */
  fallbackUrl?: string;
};

/** Takes the marker out of the notes and answers the reminder's id. */
export const reminderCleanupScript = buildScript((app, cleanup: ReminderCleanup) => {
  const { id, listId, marker, url, fallbackUrl } = cleanup;
  const list = listId ? app.lists.byId(listId) : app.defaultList();
  const reminder = list.reminders.whose({ id })()[0];
  if (!reminder) throw new Error('reminders_receipt_missing');
  const before = reminder.body() || '';
  const lines = before.split('\n');
  const kept = lines.filter((line) => {
    const text = line.trim();
    return text !== marker && (!url || text !== url);
  });
  let notes = kept.length < lines.length ? kept.join('\n').replace(/[\r\n]+$/, '') : before;
  if (fallbackUrl && !notes.includes(fallbackUrl)) {
    notes = notes ? `${notes}\n\n${fallbackUrl}` : fallbackUrl;
  }
  if (notes !== before) Object.assign(reminder, { body: notes });
  return reminder.id();
});

export const reminderListsScript = buildScript((app) => {
  let defaultId = null;
  try {
    defaultId = app.defaultList().id();
  } catch {
    // There may be no default list.
  }
  const accounts = app.accounts().map((account) => ({
    name: account.name(),
    ids: account.lists.id(),
  }));
  const names = app.lists.name();
  const lists = app.lists.id().map((id, index) => {
    const account = accounts.find(({ ids }) => ids.includes(id));
    return { id, name: names[index], account: account ? account.name : '' };
  });
  return JSON.stringify({ defaultId, lists });
});

export const openReminderScript = buildScript((app, id: string) => {
  const reminder = app.reminders.byId(id);
  if (!reminder.exists()) throw new Error('reminder_missing');
  app.show(reminder);
  app.activate();
  return '';
});
