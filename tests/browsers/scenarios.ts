/*
 * Holds the scenarios by name, as functions that fill the storage, open windows and act through
 * the page's mouse and keyboard. They mostly judge the outcome by what the application has stored,
 * and sometimes by what is drawn. Functions given to read and expect are sent to the browser as
 * text, so constants such as COMPOSER have to be passed as arguments.
 */
import type { ReferenceTextField } from '../../app/src/references/editor/createReferenceEditor';
import type { Scenario } from './tryScenario';

const CHIP = '[Plan](tavrin://board/7)';
const COMPOSER = '[data-board-mention=input]';

/** What people do most often, and what differs between browsers. */
export const SCENARIOS: Record<string, Scenario> = {
  async 'write, edit and tick a task'({ openWindow }) {
    const page = await openWindow('/brain-dump');
    await page.click(COMPOSER);
    await page.write('Water the plants');
    await page.press('Enter');
    await page.click('[data-braindump-task-id]', 'Water the plants');
    await page.click('button', 'Edit task');
    // The text is added without moving the caret, so this also checks that editing starts at the
    // end.
    await page.write(' 和花');
    await page.press('Enter');
    await page.click('[role=checkbox]', 'Water the plants 和花');
    await page.expect('Water the plants 和花 done', () => {
      const [task] = JSON.parse(localStorage.getItem('nefo-tasks') ?? '[]');
      return `${task.text} ${task.done ? 'done' : 'open'}`;
    });
  },

  async 'write beside a chip'({ store, openWindow }) {
    await store({ 'nefo-pasteboard': [{ id: 7, type: 'text', content: 'Plan' }] });
    const page = await openWindow('/brain-dump');
    await page.click(COMPOSER);
    // Waits until the field is editable and focused, because the loop below calls insertText on
    // it.
    await page.expect(
      true,
      (field) => {
        const element = document.querySelector<HTMLElement>(field);
        return element?.isContentEditable && element === document.activeElement;
      },
      COMPOSER,
    );
    const faults: string[] = [];
    // Four texts with the chip at the start, at the end and in a second line, each tried with
    // seven ways to move the caret, make 28 cases.
    for (const text of [`${CHIP} first`, `last ${CHIP}`, `one\ntwo ${CHIP} and`, `one\n${CHIP}`]) {
      for (const way of [
        'End',
        'Home',
        'Control+Home',
        'Shift+Home',
        'ArrowUp',
        'ArrowLeft',
        'click',
      ]) {
        await page.click(COMPOSER);
        await page.read(
          (field, text) => {
            const element = document.querySelector(field) as ReferenceTextField;
            // Replaces the whole content, so that nothing from the previous case remains.
            element.insertText(text, 0, element.value.length);
          },
          COMPOSER,
          text,
        );
        // Clicks 3 pixels to the right of the chip, where the caret has to land beside the link
        // and not in it.
        if (way === 'click') await page.click(`${COMPOSER} a`, '', 3);
        else await page.press(way);
        await page.write('x');
        const written = await page.read(
          (field) => (document.querySelector(field) as ReferenceTextField).value,
          COMPOSER,
        );
        // The start of the last line: 4 for a text that begins with "one" and a line break, and 0
        // without a break, as lastIndexOf then gives -1.
        const line = text.lastIndexOf('\n') + 1;
        const places: Record<string, number> = { End: text.length, 'Control+Home': 0 };
        // End and the Home keys have one right place. For the arrows and the click, the place is
        // wherever the x landed, so these cases check that the x arrived and the rest is
        // unchanged. None of the texts contains an x of its own, and a missing x gives -1, which
        // never matches.
        const place = places[way] ?? (way.endsWith('Home') ? line : written.indexOf('x'));
        // Shift+Home selects back to the start of the line, so the x replaces the last line
        // instead of moving it along.
        const rest = way === 'Shift+Home' ? '' : text.slice(place);
        if (written !== `${text.slice(0, place)}x${rest}`) {
          faults.push(`${JSON.stringify(text)}, ${way}: ${JSON.stringify(written)}`);
        }
      }
    }
    // Thrown after the loops, so that one run shows all the failing cases.
    if (faults.length) throw new Error(faults.join('\n  '));
  },

  async 'drag a note in the list and onto a day'({ store, openWindow }) {
    await store({ 'nefo-tasks': ['Milk', 'Tea', 'Jam'].map((text, id) => ({ id, text })) });
    const page = await openWindow('/');
    // Returns a function and not a place, because drag looks the note up again whenever it may
    // have moved.
    const note = (text: string) => () => page.find('[data-braindump-task-id]', text);
    await page.drag(note('Milk'), note('Jam'));
    await page.expect('Tea Jam Milk', readTexts);

    const day = await page.read(
      () => document.querySelector<HTMLElement>('[data-calendar-date]')?.dataset.calendarDate,
    );
    await page.drag(note('Tea'), () => page.find(`[data-calendar-date="${day}"]`));
    await page.expect(day, () => {
      // Tea is the first task here because the drag before has moved Milk to the end.
      const [tea] = JSON.parse(localStorage.getItem('nefo-tasks') ?? '[]');
      return tea.dueDate?.slice(0, 10);
    });
  },

  async 'drag a note in the first half second'({ store, openWindow }) {
    await store({ 'nefo-tasks': ['Milk', 'Tea', 'Jam'].map((text, id) => ({ id, text })) });
    // Passes its own condition for a ready page, true as soon as one note is in the document, so
    // the drag starts early.
    const page = await openWindow(
      '/',
      () => document.querySelector('[data-braindump-task-id]') !== null,
    );
    const note = (text: string) => () => page.find('[data-braindump-task-id]', text);
    await page.drag(note('Milk'), note('Jam'));
    await page.expect('Tea Jam Milk', readTexts);
  },

  async 'scroll the dashboard over each module'({ openWindow }) {
    const page = await openWindow('/');
    const modules = await page.read(() =>
      [...document.querySelectorAll<HTMLElement>('[data-dashboard-card]')].map(
        ({ dataset }) => dataset.dashboardCard,
      ),
    );
    for (const module of modules) {
      const card = `[data-dashboard-card=${module}]`;
      const start = await page.read((card) => {
        // The jump is instant, so that scrollY already holds the final position when it is
        // returned.
        document.querySelector(card)?.scrollIntoView({ block: 'center', behavior: 'instant' });
        return scrollY;
      }, card);
      // At the very top the page can only move down. Anywhere else there is room above.
      await page.turnWheel(start > 0 ? 'up' : 'down', card);
      await page.expect(true, (start) => scrollY !== start, start);
      // If a script scrolls the page while it still glides, WebKit shows one place and reports another one.
      // The wheel then seems to do nothing.
      await page.waitUntilStill();
    }
  },

  async 'see a tilted note as a whole'({ store, openWindow }) {
    const text = 'A thought that is so long that its corners rise above its line';
    await store({ 'nefo-tasks': [{ id: 1, text, rotation: -3 }] });
    const page = await openWindow('/brain-dump');
    await page.find('[data-braindump-task-id]');
    await page.expect(true, () => {
      const row = document.querySelector('[data-braindump-task-id]');
      // The bounding box encloses the tilted note, and a negative angle lifts its right end. The
      // point checked lies 20 pixels in from the right and 8 below the top.
      const { top = 0, right = 0 } =
        row?.firstElementChild?.firstElementChild?.getBoundingClientRect() ?? {};
      // Finds the topmost element at that point. If the raised corner were cut off or covered, it
      // would not belong to the row.
      return row?.contains(document.elementFromPoint(right - 20, top + 8));
    });
  },

  async 'two windows follow each other'({ openWindow }) {
    // Both windows are open before anything is written, so the texts must arrive without a reload.
    const here = await openWindow('/brain-dump');
    const there = await openWindow('/');
    for (const [window, other, text] of [
      [here, there, '买牛奶'],
      [there, here, 'Read a book'],
    ] as const) {
      await window.click(COMPOSER);
      await window.write(text);
      await window.press('Enter');
      await other.find('[data-braindump-task-id]', text);
    }
    await there.click('[role=checkbox]', '买牛奶');
    await here.find('[role=checkbox][aria-checked=true]', '买牛奶');
  },

  async 'write on the board'({ openWindow }) {
    const page = await openWindow('/board');
    await page.click('[data-board-mention=boardInput]');
    await page.write('给阳台种花');
    await page.press('Enter');
    await page.click('[data-board-item-menu]');
    await page.click('[role=menuitem]', 'Edit');
    // Puts the caret behind the existing text, wherever editing has placed it.
    await page.press('End');
    await page.write(' in May');
    await page.press('Control+Enter');
    await page.click('article button', 'Add a thought');
    await page.write('Ask Mina');
    await page.press('Control+Enter');
    // Checks the stored card first. The search after it makes sure that the thought is drawn too.
    await page.expect('给阳台种花 in May, Ask Mina', () => {
      const [card] = JSON.parse(localStorage.getItem('nefo-pasteboard') ?? '[]');
      return `${card.content}, ${card.thoughts?.[0]?.content}`;
    });
    await page.find('article', 'Ask Mina');
  },

  async 'save a backup'({ store, openWindow, expectDownload }) {
    // Chinese characters and an emoji would come out changed if the file were written in a wrong
    // encoding.
    await store({ 'nefo-tasks': [{ id: 1, text: '给植物浇水 🌱' }] });
    const page = await openWindow('/?panel=data');
    await page.click('button', 'Export');
    await page.click('button', 'JSON Backup');
    await expectDownload('给植物浇水 🌱');
  },
};

/**
 * Joins the texts in their stored order, which is how the drags above are checked. It runs in the
 * page, so it must not use anything else from this module.
 */
function readTexts(): string {
  const tasks: { text: string }[] = JSON.parse(localStorage.getItem('nefo-tasks') ?? '[]');
  return tasks.map(({ text }) => text).join(' ');
}
