/*
 * Renders the text of a change, with the first occurrence of its emphasis in bold if the caller
 * asks for it.
 */
import type { ReleaseNoteItem } from '../../records/releaseNotes';

type EmphasizedTextProps = { item: ReleaseNoteItem; emphasize?: boolean };

export function EmphasizedText({ item, emphasize = false }: EmphasizedTextProps) {
  const { text, emphasis } = item;
  const start = emphasize && emphasis ? text.indexOf(emphasis) : -1;
  // An emphasis that the text does not contain leaves it plain.
  if (!emphasis || start < 0) return text;
  return (
    <>
      {text.slice(0, start)}
      <strong className="font-semibold text-ink">{emphasis}</strong>
      {text.slice(start + emphasis.length)}
    </>
  );
}
