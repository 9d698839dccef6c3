import { getBoardItemTitle } from '../../../records/card/boardItemTitle';
import { readCards } from '../../../records/card/readCard';
import { stringifyEntry } from '../../../records/stringifyList';

/** One line that tells a record of any list from its neighbours. */
export function getRecordTitle(
  record: unknown,
  fallback = stringifyEntry(record ?? '-').slice(0, 50),
) {
  if (typeof record === 'string') return record;
  const { text, name, content = text ?? name, ...others } = Object(record);
  // Whatever is stored in its place, the title is a text.
  const [card] = readCards([{ ...others, content }]);
  return getBoardItemTitle(card, fallback);
}
