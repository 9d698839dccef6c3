/*
 * Builds the stored lists of a long-time user in memory, keyed by their storage names. One seeded
 * generator and one id counter are shared by all the helpers, so the order of the calls decides
 * which values each record gets. Card ids are reserved first, then active tasks are made that may
 * link to them, and the cards come last, as their mentions need existing tasks. An added or moved
 * draw changes every value drawn after it.
 */
import type { BoardItem } from '../app/src/records/card/boardItem';
import { getTagColorClasses } from '../app/src/records/task/stickyStyle';
import type { Task } from '../app/src/records/task/task';
import { heavyCard } from './heavyBoard';

const DAY = 86_400_000;
export const THINGS = [
  '给房东打电话修暖气',
  'Finish the report outline',
  '预约牙医（图书馆旁边那家）',
  'Book the train to the north',
  '想法：用语音短讯代替长邮件',
  'Water the plants',
  '整理桌面，只留今天要用的东西',
  'Ask Mina about the second draft',
];
const TABS = ['Reading', 'Home', 'Project'];
const COLORS = ['bg-blue-50', 'bg-green-100', 'bg-yellow-100', 'bg-purple-100', 'bg-rose-100'];

/** The records of a user after years of heavy use: the same each time, but for the dates. */
export function heavyUser(now: number): Record<string, unknown> {
  const random = createRandom();
  // The generator stays below 1, so the index never passes the last value. Repeating a value
  // raises its odds: 0 subtasks has 5 chances in 7.
  const pick = <T>(values: readonly T[]) => values[Math.floor(random() * values.length)] as T;
  const time = (daysAgo: number) => new Date(now - daysAgo * DAY).toISOString();
  // Tasks, subtasks, thoughts and cards all count up from here, so no id occurs twice. The start
  // depends on `now`, so ids move along with the dates.
  let lastId = now - 3000 * DAY;
  const cardIds = Array.from({ length: 1000 }, () => ++lastId);
  const link = (kind: 'board' | 'task', id: unknown) => `[${pick(THINGS)}](tavrin://${kind}/${id})`;

  const tasks = (count: number, extra: (age: number) => Partial<Task>): Task[] =>
    Array.from({ length: count }, (_, order) => {
      const age = random() * 1000;
      // `extra` is spread last so that archived tasks can override `done` and `completedAt`.
      // Subtasks get the age of their task, and thus the same creation date.
      return {
        ...task(age, order),
        partition: pick(['all', 'brain-dump-primary', 'brain-dump-secondary']),
        colorClass: getTagColorClasses(pick(COLORS)),
        sizeClass: 'text-base',
        rotation: random() * 6 - 3,
        subtasks: Array.from({ length: pick([0, 0, 0, 0, 0, 1, 2]) }, (_, index) =>
          task(age, index),
        ),
        ...extra(age),
      };
    });

  // Half the age puts the last change between creation and now: a task made 400 days ago was
  // updated 200 days ago. Due dates reach from 60 days ago to almost 60 days ahead, half of them
  // absent and a quarter without a time of day.
  const task = (age: number, order: number): Task => ({
    id: ++lastId,
    text: `${pick(THINGS)} ${order + 1}${random() < 0.05 ? ` ${link('board', pick(cardIds))}` : ''}`,
    done: false,
    completedAt: null,
    createdAt: time(age),
    updatedAt: time(age / 2),
    order,
    orderUpdatedAt: time(age / 2),
    dueDate: pick([null, null, time(random() * 120 - 60), time(random() * 120 - 60).slice(0, 10)]),
  });

  const active = tasks(2000, () => ({}));

  const texts = {
    thing: () => pick(THINGS),
    mention: () => link('task', pick(active).id),
  };
  // `type` comes before the spread so that pictures can replace it, while the fields after it win
  // over the card. The thought is drawn and uses up an id even when the card gets none.
  const card = (id: number, order: number): BoardItem => {
    const createdAt = time(random() * 1000);
    const thought = { id: String(++lastId), content: pick(THINGS), createdAt };
    return {
      id,
      type: 'text',
      ...heavyCard(order, texts),
      thoughts: pick([[], [], [thought]]),
      pinned: order < 3,
      partition: pick([null, ...TABS]),
      archivedAt: pick([null, null, null, null, createdAt]),
      createdAt,
      updatedAt: createdAt,
    };
  };

  return {
    'nefo-tasks': active,
    'nefo-archived-tasks': tasks(5000, (age) => ({
      done: true,
      completedAt: time(age / 2),
      archivedAt: time(age / 2),
      liked: random() < 0.1,
    })),
    'nefo-cancelled-tasks': tasks(300, (age) => ({ cancelledAt: time(age / 2) })),
    'nefo-pasteboard': cardIds.map(card),
    'nefo-pasteboard-tabs': TABS,
  };
}

/** A small random generator with even numbers from 0 to 1 (mulberry32). */
/** Gives the same numbers each time. */
function createRandom() {
  let state = 7;
  return () => {
    state = (state + 0x6d2b79f5) | 0;
    let mixed = Math.imul(state ^ (state >>> 15), 1 | state);
    mixed = (mixed + Math.imul(mixed ^ (mixed >>> 7), 61 | mixed)) ^ mixed;
    // `>>> 0` makes the signed result a whole number from 0 to 2^32 - 1, so the quotient can be 0
    // but never 1.
    return ((mixed ^ (mixed >>> 14)) >>> 0) / 4294967296;
  };
}
