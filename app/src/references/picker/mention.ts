import type { BoardItem } from '../../records/card/boardItem';
import { findReferenceTrigger } from '../../records/reference/referenceText';
import type { TextField } from '../editor/createReferenceEditor';
import type { ReferencePickerTab } from './pickerTabs';

export type MentionField = TextField;

/** They store a field's text, by the name that the field carries in `data-board-mention`. */
export type MentionSetters = Readonly<Record<string, (text: string, field: MentionField) => void>>;

export type MentionOptions = {
  /** The tabs whose cards count as archived. */
  archivedPartitions?: object;
  /** Another one says that the same fields now show other texts, where no earlier choice belongs. */
  ownerKey?: unknown;
  canUse?: (field: MentionField) => boolean;
  /** Null where nothing can be created. */
  createReference?: ((query: string, field: MentionField) => CreatedCard | null) | null;
  getPortalContainer?: (field: MentionField) => Element | null;
  /** Links tasks by addresses that hold on every site. */
  portableTaskReferences?: boolean;
  rememberReference?: boolean;
};

export type CreatedCard = Pick<BoardItem, 'id'> & Partial<BoardItem>;

/** What is being typed after `[[`, and what the popup beside it shows. */
export type Mention = {
  field: MentionField;
  ownerKey: unknown;
  query: string;
  anchor: DOMRect;
  viewportBottom: number;
  /** As the user chose it; else it follows from what was found. */
  tab?: ReferencePickerTab;
  row: number;
  /** Enter was pressed before the search had answered. */
  isConfirmed?: boolean;
  hasFailed?: boolean;
};

/** The mention at the field's caret, where one that was there before keeps its tab. */
export function findMention(
  field: MentionField,
  ownerKey: unknown,
  before: Mention | null,
): Mention | null {
  const { value, selectionStart, selectionEnd } = field;
  const trigger = selectionStart === selectionEnd && findReferenceTrigger(value, selectionEnd);
  if (!trigger) return null;
  const { offsetTop, height } = window.visualViewport ?? { offsetTop: 0, height: innerHeight };
  return {
    field,
    ownerKey,
    query: trigger.query,
    anchor: caretRect(field) ?? field.getBoundingClientRect(),
    viewportBottom: offsetTop + height,
    tab: before?.field === field ? before.tab : undefined,
    row: 0,
  };
}

/** Only an editor tells where its caret is. */
function caretRect(field: MentionField): DOMRect | null {
  const selection = field.isContentEditable ? getSelection() : null;
  if (!selection?.rangeCount || !field.contains(selection.anchorNode)) return null;
  const rect = selection.getRangeAt(0).getBoundingClientRect();
  return rect.height > 0 ? rect : null;
}
