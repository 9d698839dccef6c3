import { getBoardItemTitle } from '../../../records/card/boardItemTitle';

/** One line that tells a record of any list from its neighbours. */
export function getRecordTitle(
  record: unknown,
  fallback = JSON.stringify(record ?? '-').slice(0, 50),
) {
  if (typeof record === 'string') return record;
  const { text, name, content = text ?? name, ...others } = Object(record);
  return getBoardItemTitle({ ...others, content }, fallback);
}
