import type { BoardItem } from '../../app/src/records/card/boardItem';
import { joinReferenceTasks } from '../../app/src/records/reference/referenceTasks';
import type { Task } from '../../app/src/records/task/task';
import { searchReferences } from '../../app/src/references/search/searchReferences';
import type { Row } from '../rows';

const ARCHIVED_TABS: string[] = [];

/** Measures the search over all records: the first time, after a new task, and with each key stroke. */
export async function measureReferenceSearch(
  items: readonly BoardItem[],
  active: readonly Task[],
  archived: readonly Task[],
  cancelled: readonly Task[],
): Promise<Row[]> {
  const search = (tasks: readonly Task[], query: string) =>
    searchReferences(items, tasks, ARCHIVED_TABS, query);

  const first = joinReferenceTasks(active, archived, cancelled);
  const building = await longestDelay(() => search(first, ''));

  const changed = joinReferenceTasks([...active, { id: 1, text: 'Tea' }], archived, cancelled);
  const start = performance.now();
  await search(changed, '');
  const reopened = performance.now() - start;

  const rows: Row[] = [
    { what: 'delay by indexing references', measured: building, goal: 16 },
    { what: 'listing references', measured: reopened, goal: 100 },
  ];
  for (const query of ['r', 're', 'rep']) {
    let workerMs = 0;
    const page = await longestDelay(async () => {
      ({ workerMs } = await search(changed, query));
    });
    rows.push(
      { what: 'reference search, in the worker', measured: workerMs, goal: 30 },
      { what: 'reference search, on the page', measured: page, goal: 16 },
    );
  }
  return rows;
}

/** The longest time that a key stroke would have to wait during the work. */
async function longestDelay(work: () => Promise<unknown>): Promise<number> {
  globalThis.gc?.();
  let longest = 0;
  let last = performance.now();
  let isOver = false;
  const look = () => {
    const now = performance.now();
    longest = Math.max(longest, now - last);
    last = now;
    // Has the same priority as a key stroke, which comes before all other waiting work.
    if (!isOver) scheduler.postTask(look, { priority: 'user-blocking', delay: 1 });
  };
  look();
  await work();
  isOver = true;
  look();
  return longest;
}
