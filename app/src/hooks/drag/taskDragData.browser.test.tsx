/*
 * Drags a task with the browser's own drag and drop and checks both what is carried and how it
 * looks. The row sets data and picture at the start, and the day below reads the data when it is
 * dropped. The picture itself can't be read, so the test listens to the text drawn on the canvas.
 */
import { expect, test, vi } from 'vitest';
import { page } from 'vitest/browser';
import { render } from 'vitest-browser-react';
import { createSchedulePayload, readTaskDragPayload } from '../../records/task/taskDragPayload';
import { setTaskDragData, TASK_DRAG_MIME } from './taskDragData';

const payload = createSchedulePayload({ taskId: 17, originDate: '2026-09-18' });

// The long text has 160 characters and no blanks, so it must break between characters and end in
// "…" on the second line. A copy of the row draws no text at all.
test.each([
  ['a card with a short text', { text: 'Buy milk' }, ['Buy milk']],
  ['a card with two lines of a long text', { text: '整理照片'.repeat(40) }, [/^整理/, /…$/]],
  ['a copy of its row', { text: 'Buy milk', compact: true }, []],
])('a dragged task looks like %s', async (_, image, lines) => {
  // The spy still calls the real method, so the card is drawn as usual.
  const write = vi.spyOn(CanvasRenderingContext2D.prototype, 'fillText');
  const onDrop = vi.fn();
  await render(
    <>
      <p draggable onDragStart={(event) => setTaskDragData(event, payload, image)}>
        {image.text}
      </p>
      {/* biome-ignore lint/a11y/noStaticElementInteractions: tasks are dropped here by mouse only. */}
      <div
        data-testid="day"
        className="h-50"
        onDragOver={(event) => event.preventDefault()}
        onDrop={({ dataTransfer }) => {
          const dropped = readTaskDragPayload(dataTransfer.getData('application/json'));
          onDrop(dropped, dataTransfer.types.includes(TASK_DRAG_MIME));
        }}
      />
    </>,
  );
  await page.getByText(image.text).dropTo(page.getByTestId('day'));
  expect(onDrop).toHaveBeenCalledWith(payload, true);
  // Compares number and order of the lines too, so a third line would fail.
  expect(write.mock.calls.map(([line]) => line)).toEqual(
    lines.map((line) => expect.stringMatching(line)),
  );
  write.mockRestore();
});
