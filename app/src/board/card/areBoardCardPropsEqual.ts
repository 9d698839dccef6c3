import type { BoardCardProps } from '../boardProps';

/**
 * Whether a card need not render again. A board draws hundreds of them, and each change of it makes
 * most of its functions anew, so only what shows is compared. Whoever changes a field of a card that
 * is not named here gives the card a new `updatedAt`.
 */
export function areBoardCardPropsEqual(before: BoardCardProps, after: BoardCardProps): boolean {
  if (before === after) return true;
  if (before.isEditing !== after.isEditing) return false;
  if (after.isEditing && !areSame(before, after, FORM)) return false;
  return (
    areSame(before, after, SHOWN) &&
    areSame(before.item, after.item, ITEM) &&
    areSame(before.item?.metadata, after.item?.metadata, METADATA)
  );
}

function areSame<Of extends object>(
  before: Of | null | undefined,
  after: Of | null | undefined,
  fields: readonly (keyof Of)[],
): boolean {
  return fields.every((field) => Object.is(before?.[field], after?.[field]));
}

const FORM = ['editTitle', 'editNote', 'editThoughts', 'editText', 'editSourceUrl'] as const;

const ITEM = [
  'id',
  'updatedAt',
  'content',
  'note',
  'thoughts',
  'noteCreatedAt',
  'noteUpdatedAt',
  'createdAt',
  'filename',
  'pinned',
  'archivedAt',
  'partition',
  'tab',
] as const;

const METADATA = ['title', 'icon', 'description'] as const;

const SHOWN = [
  'isSelected',
  'selectionOrder',
  'isSelectMode',
  'darkMode',
  'copySuccessId',
  'copyWithNote',
  'isRefreshingMetadata',
  'metadataRefreshState',
  'onRefreshMetadata',
  'isDetail',
  'isFullscreen',
  'isSingleColumn',
  'isDoubleColumn',
  'showPartitionTag',
  'archiveRestoreLabel',
  'onSwitchTab',
  'onToggleArchive',
  'videoProgressTime',
  'mediaPlayState',
  'floatingMusic',
  'floatingVideo',
] as const;
