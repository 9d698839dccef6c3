/**
 * Supplies the data with which every control of the dashboard is pressed in mid-sentence: what is
 * stored before the page loads, how to reach each text field, and which presses may end the
 * sentence. The selectors of a field are focused in order, with Enter pressed after each one that
 * leaves the caret outside a text, so a later selector may depend on what an earlier one opened. A
 * cell that matches a pattern in `MEANT` is skipped without a press. Selectors and patterns use
 * titles and ids from `RECORDS`, such as `Step 2` or record 4, so these have to change together.
 */
const TASK = '[data-dashboard-card=brainDump] [aria-label="Task 1"]';
/**
 * An event is an entry of `nefo-tasks` as well, and `brainDump` has controls for the same record
 * 2. The selector therefore names the card too, not only the label.
 */
const EVENT = '[data-dashboard-card=calendar] [aria-label="Event 1"]';
/**
 * Followed by a space, this continues as a CSS selector. Before `role=` it needs `>>`, which
 * starts another selector engine inside the card. The page is loaded anew for each field, so each
 * path into the menu has to press Edit again.
 */
const MENU = '[data-dashboard-card=neuroMenu]';

/** What opens each field, one after the other. The last one is the field itself, or opens it. */
export const FIELDS: Record<string, string[]> = {
  'new card': ['[aria-label^="Enter to send"]'],
  card: ['[data-record-id="4"] [aria-label=More]', 'role=menuitem[name=Edit]'],
  'title of a link': [
    '[data-record-id="5"] [aria-label=More]',
    'role=menuitem[name=Edit]',
    '[aria-label="Link title"]',
  ],
  'new thought': ['[aria-label="Add a thought"]'],
  thought: ['[aria-label="Edit 1"]'],
  'new tab': ['[aria-label="New Tag"]'],
  'new task': ['[aria-label="Capture a thought"]'],
  task: [TASK, '[aria-label="Edit task"]'],
  step: [TASK, '[aria-label="Edit task: Step 1"]'],
  'new step': [TASK, '[aria-label^="Break it down"]'],
  'page of tasks': ['[aria-current][aria-label^="Zone 1"]'],
  'new event': ['[aria-label="New event..."]'],
  event: [EVENT, '[aria-label="Edit task"]'],
  'step of an event': [EVENT, '[aria-label="Edit task: Step 2"]'],
  'new step of an event': [EVENT, '[aria-label^="Break it down"]'],
  'energy menu': [`${MENU} [aria-label=Edit]`, '[aria-label="New Menu"]'],
  'block of a menu': [`${MENU} [aria-label=Edit]`, `${MENU} >> role=button[name="Block 1"]`],
  action: [`${MENU} [aria-label=Edit]`, `${MENU} >> role=button[name="Action 1"]`],
  'new action': [`${MENU} [aria-label=Edit]`, `${MENU} >> role=button[name=Add]`],
  'kinder thought': ['header >> role=button[name=Edit]', '[placeholder^="e.g. I never"]'],
};

/** Where a sentence ends by design, as `field > module record control`, and why. */
export const MEANT: [cells: RegExp, reason: string][] = [
  [/ (Send|Save thought|Add to Library|page Close|neuroMenu (Confirm|Save))$/, 'ends the text'],
  [/ (Add a thought|Add images|Add New Menu|Add Section|neuroMenu Add)$/, 'opens another text'],
  [/^(block of a menu|(new )?action) > neuroMenu (Action|Block) 1$/, 'opens another title'],
  [/ brainDump Brain Dump$/, 'opens a large view with a field, in which one goes on'],
  [/ (Zen Mode|Start Focus|View Archive)$/, 'covers the text'],
  [/^(card|title|thought|new thought|new tab)\b.* > pasteboard Home$/, 'shows another tab'],
  [/^page of tasks > brainDump (All Items|Zone 2)/, 'shows another page'],
  [/event > calendar day$/, 'shows another day'],
  [/\bthought > pasteboard Select Items$/, 'hides the text'],
  [/event > calendar Selected day/, 'hides the text'],
  [/(task|step|event) > \w+ \d Collapse$/, 'closes the row of the text'],
  [/event > brainDump 2 (Delete|Edit date)$/, 'ends the text, as it changes the same task'],
  [/^energy menu .* Menu 1$|^page of tasks .* Zone 1,/, 'has the text as its name'],
  [/ page Edit$/, 'opens a dialog that Escape leaves open'],
  [/ cycle Sleep$/, 'is drawn as an arc, with nothing in its middle'],
];

/**
 * The creation time is fixed, but `dueDate` is worked out from the local day, which `sv` writes as
 * year-month-day. A UTC date would differ near midnight: at 00:30 in UTC+2 it still gives the day
 * before.
 */
const createdAt = '2026-09-17T08:00:00.000Z';
/** What the dashboard shows. */
export const RECORDS = {
  'nefo-brain-dump-page': 'brain-dump-primary',
  'nefo-tasks': [
    { id: 1, text: 'Task 1', createdAt, subtasks: [{ id: 11, text: 'Step 1' }] },
    {
      id: 2,
      text: 'Event 1',
      createdAt,
      dueDate: new Date().toLocaleDateString('sv'),
      subtasks: [{ id: 21, text: 'Step 2' }],
    },
    { id: 3, text: 'Event 2', createdAt, dueDate: new Date().toLocaleDateString('sv') },
  ],
  'nefo-pasteboard-tabs': ['Home'],
  'nefo-pasteboard': [
    {
      id: 4,
      type: 'text',
      content: 'Card 1',
      createdAt,
      thoughts: [{ id: 't', content: 'Thought 1', createdAt }],
    },
    {
      id: 5,
      type: 'text',
      content: 'https://example.com/a',
      createdAt,
      metadata: { title: 'A page', titleEdited: true },
    },
  ],
  'nefo-neuro-menu-v5': [
    {
      id: 'm',
      type: 'custom',
      title: 'Menu 1',
      categories: [{ id: 'c', title: 'Block 1' }],
      items: [{ id: 31, title: 'Action 1', icon: '', color: '', category: 'c' }],
    },
  ],
};
