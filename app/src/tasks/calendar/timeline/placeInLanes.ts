import type { CalendarItem } from '../calendarItems';

/** The place of an item in the timetable: its minute, and its lane among all `columns`. */
export type PlacedItem = { item: CalendarItem; minute: number; lane: number; columns: number };

/** How many minutes a block covers: half an hour, and a gap to the next one. */
const BLOCK_MINUTES = 32;

/** Items at about the same time stand side by side. Those without a time are left out. */
export function placeInLanes(
  items: readonly CalendarItem[],
  getTime: (dueDate: unknown) => string,
): PlacedItem[] {
  let laneEnds: number[] = [];
  return items
    .flatMap((item) => {
      const [hours = 0, minutes] = getTime(item.dueDate).split(':').map(Number);
      return minutes === undefined ? [] : { item, minute: hours * 60 + minutes };
    })
    .sort((left, right) => left.minute - right.minute)
    .map((timed) => {
      const { minute } = timed;
      // All blocks before have ended, so the following ones have the whole width again.
      if (laneEnds.every((end) => end <= minute)) laneEnds = [];
      const free = laneEnds.findIndex((end) => end <= minute);
      const lane = free < 0 ? laneEnds.length : free;
      laneEnds[lane] = minute + BLOCK_MINUTES;
      return { ...timed, lane, laneEnds };
    })
    .map(({ laneEnds, ...placed }) => ({ ...placed, columns: laneEnds.length }));
}
