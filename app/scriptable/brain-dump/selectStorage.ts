import { run } from '../core/run';

/** Each list keeps its own files, and shows itself again as it was left. */
export function selectStorage() {
  const { mode } = run.settings ?? {};
  const isCloud = mode !== 'local' && mode !== 'reminders';
  run.cache = isCloud ? 'tavrin-widget-cache.json' : listFile('cache');
  run.journal = isCloud ? 'tavrin-pending-operation.json' : listFile('pending');
}

export function listFile(kind: 'cache' | 'pending' | 'receipts'): string {
  const { mode, calendarId = '' } = run.settings ?? {};
  const list = mode === 'reminders' ? `reminders-${encodeURIComponent(calendarId)}` : 'local';
  return `braindump-${list}-${kind}.json`;
}
