/*
 * Sorts subtasks by real drags in a page that shows two tasks at once through a single hook. Each
 * row reports its task and its place at the start and on entering, and the end of the drag decides
 * whether `onReorder` is called. The drag data is checked along the way.
 */
import { expect, test, vi } from 'vitest';
import { page } from 'vitest/browser';
import { render } from 'vitest-browser-react';
import { SORT_DRAG_MIME, setSortDragData } from './sortDragData';
import { useSubtaskSortDrag } from './useSubtaskSortDrag';

/**
 * Places start at 0 in each task, so a place alone doesn't tell which list is meant.
 */
const TRIP = { id: 17, subtasks: ['Passport', 'Tickets', 'Snacks'] };
const PARTY = { id: 18, subtasks: ['Balloons', 'Cake'] };

let seenTypes: readonly string[];

function Tasks({ onReorder }: Pick<Parameters<typeof useSubtaskSortDrag>[0], 'onReorder'>) {
  const { handleDragStart, handleDragEnter, handleDragEnd } = useSubtaskSortDrag({
    onReorder,
    onDragStartData: setSortDragData,
  });
  return [TRIP, PARTY].map(({ id, subtasks }) =>
    subtasks.map((text, index) => (
      <p
        key={text}
        draggable
        onDragStart={(event) => handleDragStart(event, id, index)}
        onDragEnter={(event) => {
          // Before the drop a page can read the types of the data, but not the data.
          seenTypes = event.dataTransfer.types;
          handleDragEnter(event, id, index);
        }}
        onDragEnd={handleDragEnd}
      >
        {text}
      </p>
    )),
  );
}

// Passport goes from 0 to 2, the place of Snacks. Cake has place 1 in the other task, which must
// not count as a move within the first.
test.each([
  ['Passport', 'Snacks', [{ taskId: 17, fromIndex: 0, toIndex: 2 }]],
  ['Cake', 'Balloons', [{ taskId: 18, fromIndex: 1, toIndex: 0 }]],
  ['Tickets', 'Tickets', []],
  ['Passport', 'Cake', []],
])('%s dropped on %s', async (dragged, target, moves) => {
  const onReorder = vi.fn();
  await render(<Tasks onReorder={onReorder} />);
  await page.getByText(dragged).dropTo(page.getByText(target));
  // Flattening turns the argument lists into a plain list of moves, so an empty one means no call.
  expect(onReorder.mock.calls.flat()).toEqual(moves);
  expect(seenTypes).toContain(SORT_DRAG_MIME);
});
