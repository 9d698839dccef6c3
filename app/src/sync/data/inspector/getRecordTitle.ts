import { getBoardItemTitle } from '../../../records/card/boardItemTitle';
import { readCards } from '../../../records/card/readCard';
import { stringifyEntry } from '../../../records/stringifyList';

/** A title in one line for a record of any list. */
export function getRecordTitle(
  record: unknown,
  fallback = stringifyEntry(record ?? '-').slice(0, 50),
) {
  if (typeof record === 'string') return record;
  const { text, name, content = text ?? name, ...others } = Object(record);
  // Read like a card, so that the title is a text, whatever is stored there.
  const [card] = readCards([{ ...others, content }]);
  return getBoardItemTitle(card, fallback);
}
