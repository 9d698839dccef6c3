/*
 * Provides cards for tests. One function fills in the props of a card, with callbacks that do
 * nothing, so that a test names only what matters to it. The component takes such props and keeps
 * the form in its own state, so that typing, saving and canceling have a visible effect without
 * the board around it.
 */
import { useState } from 'react';
import type { BoardItem } from '../../records/card/boardItem';
import type { BoardCardProps } from '../cardProps';
import { BoardCard } from './BoardCard';

const nothing = () => {};

/** The props of a card that is neither edited nor selected. */
export function createCardProps(
  item: Partial<BoardItem> & Pick<BoardItem, 'content'>,
  more: Partial<BoardCardProps> = {},
): BoardCardProps {
  // The given fields come last and replace the defaults. The id also makes the `domId`: 7 leads to
  // `board-item-7`. An `item` passed in `more` replaces this one, but leaves that `domId` as it
  // is.
  const card: BoardItem = { id: 1, type: 'text', createdAt: '2026-09-16T08:30:00.000Z', ...item };
  return {
    item: card,
    domId: `board-item-${card.id}`,
    isSelected: false,
    selectionOrder: null,
    isEditing: false,
    isUnsaved: false,
    isSelectMode: false,
    isDetail: false,
    isFullscreen: false,
    isSingleColumn: false,
    isDoubleColumn: false,
    darkMode: false,
    showPartitionTag: false,
    editTitle: '',
    setEditTitle: nothing,
    editText: '',
    setEditText: nothing,
    editNote: '',
    setEditNote: nothing,
    editThoughts: [],
    setEditThoughts: nothing,
    editSourceUrl: '',
    setEditSourceUrl: nothing,
    onStartEditing: nothing,
    onSaveEdit: nothing,
    onKeepEdit: nothing,
    onCancelEdit: nothing,
    // This callback and the two for copying return a value or a promise, which `nothing` doesn't.
    onSaveThought: () => true,
    onDelete: nothing,
    onToggleArchive: nothing,
    onMoveToTab: nothing,
    onTogglePin: nothing,
    onToggleSelect: nothing,
    onToggleTask: nothing,
    onRefreshMetadata: nothing,
    isRefreshingMetadata: false,
    onCopyToClipboard: async () => {},
    copySuccessId: null,
    onCopyPermalink: async () => true,
    onOpenDetail: nothing,
    onSwitchTab: nothing,
    videoProgressTime: 0,
    onVideoProgress: nothing,
    floatingMusic: null,
    setFloatingMusic: nothing,
    floatingVideo: null,
    setFloatingVideo: nothing,
    setIsPausedVideo: nothing,
    onMediaPlayStateChange: nothing,
    onShowImagePreview: nothing,
    ...more,
  };
}

/** A card that holds the state of its own form, which on the board is done by `useCardEditing`. */
export function EditableCard(props: BoardCardProps) {
  const { item } = props;
  // The props give only the first value of each state: rendering again with another item or
  // `isEditing` doesn't change the form.
  const [isEditing, setEditing] = useState(props.isEditing);
  const [editText, setEditText] = useState(item.content);
  // An empty title is kept, since `??` goes on to the file name only for null or undefined.
  const [editTitle, setEditTitle] = useState(item.metadata?.title ?? item.filename ?? '');
  const [editNote, setEditNote] = useState(item.note ?? '');
  const [editThoughts, setEditThoughts] = useState(item.thoughts ?? []);
  const [editSourceUrl, setEditSourceUrl] = useState(item.sourceUrl ?? '');
  return (
    <BoardCard
      {...props}
      isEditing={isEditing}
      editText={editText}
      setEditText={setEditText}
      editTitle={editTitle}
      setEditTitle={setEditTitle}
      editNote={editNote}
      setEditNote={setEditNote}
      editSourceUrl={editSourceUrl}
      setEditSourceUrl={setEditSourceUrl}
      editThoughts={editThoughts}
      setEditThoughts={(change) =>
        setEditThoughts((thoughts) => [
          ...(typeof change === 'function' ? change(thoughts) : change),
        ])
      }
      onStartEditing={() => setEditing(true)}
      onCancelEdit={() => {
        // What was typed stays in the state and shows again when editing starts anew. The caller's
        // handler runs as well, whereas its `onStartEditing` is replaced and not called.
        setEditing(false);
        props.onCancelEdit();
      }}
      onSaveEdit={(event) => {
        // Closes the form and passes the event on, but doesn't write the typed text into the item.
        setEditing(false);
        props.onSaveEdit(event);
      }}
    />
  );
}
