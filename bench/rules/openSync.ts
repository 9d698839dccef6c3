/*
 * Lets a benchmark drive the app's sync engine from outside the page, through three functions on
 * `window`. `openSync` must come first, as it creates the one engine that `syncOnce` uses later.
 * `editTask` only changes the stored list, which gives the next push something to send. Both
 * syncing functions return what `measure` found.
 */
import { createClient } from '@supabase/supabase-js';
import type { Task } from '../../app/src/records/task/task';
import { parseShared } from '../../app/src/storage/parsedText';
import { readText } from '../../app/src/storage/storedText';
import { writeStorageList } from '../../app/src/storage/writeStorageList';
import { createPageHost } from '../../app/src/sync/engine/createPageHost';
import { createSyncEngine } from '../../app/src/sync/engine/createSyncEngine';
import { listenToPage } from '../../app/src/sync/engine/listenToPage';

declare global {
  interface Window {
    /** Signs in, and merges this page's records with those of the account. */
    openSync: (email: string) => Promise<Measured>;
    editTask: () => void;
    syncOnce: (direction: 'push' | 'pull') => Promise<Measured>;
  }
}

export type Measured = { time: number; longestTask: number };

const TASKS = 'nefo-tasks';

/**
 * Undefined until `openSync` has signed in, so an earlier `syncOnce` would throw.
 */
let engine: ReturnType<typeof createSyncEngine>;

window.openSync = async (email) => {
  const supabase = createClient(`${location.origin}/backend`, 'stand-in');
  const password = 'correct horse';
  const { data } = await supabase.auth.signInWithPassword({ email, password });
  const userId = data.user?.id ?? '';
  const account = { supabase, userId, isSyncEnabled: () => true, dispatch() {} };
  engine = createSyncEngine(createPageHost(account));
  engine.start();
  listenToPage(engine);
  // Signing in and creating the engine come before the measured part.
  return measure(() => engine.syncNow({ startup: true, force: true }));
};

window.editTask = () => {
  const [task, ...others] = parseShared(TASKS, readText(TASKS) ?? '') as Task[];
  // Edits a copy, as the parsed record may be shared with other readers of the same text. The new
  // time marks the record as changed even if its text was already this one.
  const edited = { ...task, text: 'Call the landlord', updatedAt: new Date().toISOString() };
  writeStorageList(TASKS, [edited, ...others]);
};

window.syncOnce = (direction) =>
  measure(() => engine[direction](direction === 'pull' ? { force: true, preferDelta: true } : {}));

/** Browsers report only tasks over 50 ms, so 0 means that there was none. */
async function measure(sync: () => ReturnType<typeof engine.pull>): Promise<Measured> {
  let longestTask = 0;
  const observer = new PerformanceObserver((list) => {
    for (const { duration } of list.getEntries()) longestTask = Math.max(longestTask, duration);
  });
  observer.observe({ type: 'longtask' });
  const start = performance.now();
  const result = await sync();
  const time = performance.now() - start;
  // Long tasks are reported with a delay, so the observer stays a little longer. The time was
  // taken before and does not include this wait.
  await new Promise((resolve) => setTimeout(resolve, 200));
  observer.disconnect();
  if (!result?.success) throw new Error(`The sync failed: ${JSON.stringify(result)}`);
  return { time, longestTask };
}
