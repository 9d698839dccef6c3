import { type KeyboardEvent, type Ref, useImperativeHandle, useRef, useState } from 'react';
import { useTranslation } from 'react-i18next';
import type { BoardItem } from '../../records/card/boardItem';
import { getBoardItemTitle } from '../../records/card/boardItemTitle';
import {
  getBoardItemAppUrl,
  getTaskAppUrl,
  type ReferenceTarget,
} from '../../records/reference/referenceLinks';
import type { ReferenceTask } from '../../records/reference/referenceTasks';
import { createMarkdownLink, findReferenceTrigger } from '../../records/reference/referenceText';
import { buildTaskPermalink } from '../../records/reference/tavrin-permalinks';
import { rememberRecentReference } from '../../services/recentReferences';
import { createBoardTextItem } from './createBoardTextItem';
import {
  type CreatedCard,
  findMention,
  type Mention,
  type MentionField,
  type MentionOptions,
} from './mention';
import { ReferencePopup, type ReferencePopupHandle } from './ReferencePopup';
import { StoredTasksPopup } from './StoredTasksPopup';

export type MentionPickerHandle = ReferencePopupHandle & {
  /** Opens, updates or closes the popup, depending on the text before the caret. */
  follow: (field: MentionField) => void;
  close: () => void;
};

type MentionPickerProps = {
  ref: Ref<MentionPickerHandle>;
  boardItems: readonly BoardItem[];
  tasks: readonly ReferenceTask[] | 'stored';
  options: MentionOptions;
};

/** Keeps what the user types after `[[`, and replaces it by the chosen link. */
export function MentionPicker({ ref, boardItems, tasks, options }: MentionPickerProps) {
  const { t } = useTranslation();
  const [mention, setMention] = useState<Mention | null>(null);
  const popup = useRef<ReferencePopupHandle>(null);
  const unplaced = useRef<Pick<Mention, 'field' | 'query' | 'ownerKey'> & { card: CreatedCard }>(
    null,
  );
  const {
    archivedPartitions,
    ownerKey,
    canUse,
    createReference = createBoardTextItem,
    getPortalContainer,
    portableTaskReferences = false,
    rememberReference = true,
  } = options;

  const close = () => setMention(null);
  const change = (parts: Partial<Mention>) =>
    setMention((before) => before && { ...before, ...parts });
  useImperativeHandle(ref, () => ({
    follow: (field) => setMention(findMention(field, ownerKey, mention)),
    close,
    press: (event: KeyboardEvent) => {
      // A field that is removed from the page sends no blur event, and the keys of the next field must
      // not reach the popup.
      if (mention?.field.contains(event.target as Node)) popup.current?.press(event);
    },
  }));

  if (!mention) return null;
  const { field, query } = mention;

  const canWrite = () => {
    try {
      return field.isConnected && mention.ownerKey === ownerKey && (canUse?.(field) ?? true);
    } catch {
      return false;
    }
  };

  const insert = ({ kind, sourceId }: ReferenceTarget, title: string): boolean => {
    const { value, selectionEnd } = field;
    const trigger = findReferenceTrigger(value, selectionEnd);
    if (!trigger || !canWrite()) return false;

    if (rememberReference) rememberRecentReference({ kind, sourceId });
    const getTaskUrl = portableTaskReferences ? getTaskAppUrl : buildTaskPermalink;
    const address = kind === 'board' ? getBoardItemAppUrl(sourceId) : getTaskUrl(sourceId);
    const isReadable = /[^\s\\[\]]/.test(title);
    const link = createMarkdownLink(isReadable ? title : t('pasteBoard.links.untitled'), address);
    // An editor may have added closing brackets by itself.
    const [closing = ''] = value.slice(trigger.end).match(/^(\]\]|】】)/) ?? [];
    // Written as if typed, with the caret. A text that is only stored reaches its field at some later time, and counts
    // there as a change from elsewhere, which no undo takes back.
    field.setRangeText(link, trigger.start, trigger.end + closing.length, 'end');
    field.dispatchEvent(new InputEvent('input', { bubbles: true }));
    close();
    return true;
  };

  const createCard = (): CreatedCard | null => {
    const { current } = unplaced;
    const isSame =
      current?.field === field && current.query === query && current.ownerKey === ownerKey;
    return isSame ? current.card : (createReference?.(query, field) ?? null);
  };

  const createAndInsert = (): boolean => {
    const card = canWrite() && createCard();
    if (!card || !(Number.isFinite(card.id) || (typeof card.id === 'string' && card.id))) {
      return false;
    }
    // If the link can't be inserted, the next attempt uses the same card instead of creating another
    // one.
    unplaced.current = { field, query, ownerKey, card };
    const title = getBoardItemTitle({ type: 'text', content: query.trim(), ...card }, '');
    const isInserted = insert({ kind: 'board', sourceId: String(card.id) }, title);
    if (isInserted) unplaced.current = null;
    return isInserted;
  };

  const create = () => {
    try {
      if (createAndInsert()) return;
    } catch (error) {
      console.error('Error creating a card to link', error);
    }
    change({ hasFailed: true });
  };

  const place = getPortalContainer?.(field);
  const props = {
    ref: popup,
    mention,
    boardItems,
    canCreate: Boolean(createReference),
    place: place?.isConnected ? place : undefined,
    onChange: change,
    onInsert: insert,
    onCreate: create,
    onClose: close,
  };
  return tasks === 'stored' ? (
    <StoredTasksPopup {...props} />
  ) : (
    <ReferencePopup {...props} tasks={tasks} archivedPartitions={archivedPartitions} />
  );
}
