/** The lists between which tasks move. */
export const TASK_LIST_SYNC_KEYS = [
  'nefo-tasks',
  'nefo-archived-tasks',
  'nefo-cancelled-tasks',
] as const;
