import { isTextEntryTarget } from '../../writing/isTextEntryTarget';

/** The row of the task in which the user is writing, also in one of its steps. */
export function findWrittenRow(field = document.activeElement): HTMLElement | null {
  if (!isTextEntryTarget(field)) return null;
  return field?.closest<HTMLElement>('[data-record-id]:not([data-record-id] *)') ?? null;
}
