import {
  catchLocalFailures,
  isStorageFull,
  reportLocalFailure,
} from '../storage/reportLocalFailure';
import { i18n } from './i18n';

/**
 * Deletes something that can be restored later. If there is no room to keep it, asks the user
 * whether to delete it for good.
 */
export function deleteOrAsk<Result>(putAway: () => Result, deleteForGood: () => Result): Result {
  const { result, failures } = catchLocalFailures(putAway);
  const [first] = failures;
  if (first === undefined) return result;
  const lackOfRoom = failures.find(isStorageFull);
  if (lackOfRoom && confirm(i18n.t('data.errors.trashFull'))) return deleteForGood();
  reportLocalFailure(lackOfRoom ?? first);
  return result;
}
