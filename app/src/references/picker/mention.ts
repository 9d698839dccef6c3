import type { BoardItem } from '../../records/card/boardItem';
import { findReferenceTrigger } from '../../records/reference/referenceText';
import type { TextFieldElement } from '../editor/createReferenceEditor';
import type { ReferencePickerTab } from './pickerTabs';

export type MentionField = TextFieldElement;

/** The functions that store a field's text, by the name in the field's `data-board-mention` attribute. */
export type MentionSetters = Readonly<Record<string, (text: string, field: MentionField) => void>>;

export type MentionOptions = {
  /** The tabs whose cards count as archived. */
  archivedPartitions?: object;
  /**
   * A new value says that the same fields now show other texts, so that a choice for the former text
   * isn't inserted.
   */
  ownerKey?: unknown;
  canUse?: (field: MentionField) => boolean;
  /** Creates a card for the typed text. Null if nothing can be created. */
  createReference?: ((query: string, field: MentionField) => CreatedCard | null) | null;
  getPortalContainer?: (field: MentionField) => Element | null;
  /** Whether links to tasks get addresses that also work on other sites. */
  portableTaskReferences?: boolean;
  rememberReference?: boolean;
};

export type CreatedCard = Pick<BoardItem, 'id'> & Partial<BoardItem>;

/** What the user is typing after `[[`, and what the popup shows for it. */
export type Mention = {
  field: MentionField;
  ownerKey: unknown;
  query: string;
  anchor: DOMRect;
  viewportBottom: number;
  /** The tab that the user has chosen. Otherwise the search results decide which one is shown. */
  tab?: ReferencePickerTab;
  row: number;
  /** Whether Enter was pressed while the search was still running. */
  isConfirmed?: boolean;
  hasFailed?: boolean;
};

/** The mention at the caret of the field. It keeps the chosen tab of the former one. */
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

/** The place of the caret. Only the editor can tell it, a plain text field can't. */
function caretRect(field: MentionField): DOMRect | null {
  const selection = field.isContentEditable ? getSelection() : null;
  if (!selection?.rangeCount || !field.contains(selection.anchorNode)) return null;
  const rect = selection.getRangeAt(0).getBoundingClientRect();
  return rect.height > 0 ? rect : null;
}
