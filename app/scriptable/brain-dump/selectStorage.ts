import { run } from '../core/run';

/** Names the files of the chosen list. Each list keeps its own, so switching loses nothing. */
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
