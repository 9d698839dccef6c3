/*
 * Compares the exported document with literal Markdown, from damaged or missing records to tasks,
 * cards, cycle and energy menus. Except for the first test, each looks for its own section only,
 * so the others may change without breaking it.
 */
import { expect, test } from 'vitest';
import { buildMarkdownExport } from './buildMarkdownExport';

const headings = ['Active Tasks', 'Archived Tasks', 'Cancelled Tasks', 'PasteBoard'];

test.each([
  {},
  {
    'nefo-tasks': 'damaged',
    'nefo-pasteboard': {},
    'nefo-cycle': null,
    'nefo-neuro-menu-v5': [null],
  },
])('an empty section says that it has no records', (snapshot) => {
  const sections = [...headings, 'Cycle Data', 'Energy Menu'].map(
    (title) => `## ${title}\n- None\n`,
  );
  // `now` isn't passed, so the expected day holds only while the clock shows it.
  expect(buildMarkdownExport(snapshot)).toBe(
    `# Tavrin Export\n\nExported: 2026-09-18\n\n${sections.join('\n')}`,
  );
});

test('tasks are listed under their days, with their other dates', () => {
  // The order is mixed on purpose: the undated task comes first here and last in the document. The
  // blank subtask is left out, while the task with an empty text becomes `Untitled`.
  const active = [
    { text: 'Call Ada' },
    { text: ' Plan\r\nthe trip ', dueDate: '2026-09-20', liked: true },
    {
      text: '',
      dueDate: '2026-09-19T22:30:00.000Z',
      subtasks: [
        { text: 'Maps', done: true, dueDate: '2026-09-18' },
        { text: ' ' },
        { text: 'Tickets' },
      ],
    },
  ];
  // Tea has no due date and is filed under its completion, which is therefore not repeated. Rum is
  // filed under its due date, so the later completion is noted.
  const archived = [
    { text: 'Tea', liked: true, completedAt: '2026-05-02T10:00:00.000Z' },
    { text: 'Rum', dueDate: '2026-05-02', completedAt: '2026-05-03T10:00:00.000Z', liked: true },
  ];
  const document = buildMarkdownExport({ 'nefo-tasks': active, 'nefo-archived-tasks': archived });
  expect(document).toContain(`## Active Tasks
### 2026-09-19
- Untitled
  - [x] 2026-09-18 - Maps
  - [ ] Tickets
### 2026-09-20
- Plan
the trip
### No Date
- Call Ada

## Archived Tasks
### 2026-05-02
- Tea (liked)
- Rum (liked, completed: 2026-05-03)

`);
});

test('cards have a title and a shortened text, without embedded files', () => {
  const cards = [
    {
      type: 'text',
      content: 'https://tea.example',
      metadata: { title: 'Tea', description: 'Green\n\nor black' },
    },
    { type: 'text', content: `${'a'.repeat(239)}🍵 and more` },
    { type: 'image', filename: 'cup.png', content: `data:image/png;base64,${'A'.repeat(600)}` },
    { content: 'boards/7.png', url: ' ' },
  ];
  expect(buildMarkdownExport({ 'nefo-pasteboard': cards })).toContain(`## PasteBoard
- **Tea**
  - URL: https://tea.example
  - Note: Green  or black
- **text**
  - Content: ${'a'.repeat(239)}...
- **cup.png**
  - Content omitted: embedded image/data URL
- **Item 4**
  - Content: boards/7.png

`);
});

test('the cycle’s settings and the energy menus are exported, too', () => {
  // The length `'5'` is text instead of a number, so its line is missing. The title with its own
  // `toString` can't be converted to a string in the usual way, and is written as JSON.
  const snapshot = {
    'nefo-cycle': { startDate: '2026-09-01', cycleLength: 30, periodLength: '5', hasPMS: false },
    'nefo-neuro-menu-v5': [
      { title: 'Low', items: [{ title: 'Nap' }, {}, { title: { toString: 1 } }] },
      { items: [] },
    ],
  };
  expect(buildMarkdownExport(snapshot)).toContain(`## Cycle Data
- Start Date: 2026-09-01
- Cycle Length: 30 days
- PMS: No

## Energy Menu
### Low
- Nap
- Untitled
- {"toString":1}
### Menu
- None
`);
});
