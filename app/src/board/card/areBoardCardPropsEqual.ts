import type { BoardCardProps } from '../boardProps';

/**
 * Whether a card need not be rendered again. A card whose record is still the same object has not
 * changed. Most callbacks are not compared, since older ones act on the current board as well.
 */
export function areBoardCardPropsEqual(before: BoardCardProps, after: BoardCardProps): boolean {
  const isSame = (name: keyof BoardCardProps) => Object.is(before[name], after[name]);
  return SHOWN.every(isSame) && (!after.isEditing || FORM.every(isSame));
}

const FORM = ['editTitle', 'editNote', 'editThoughts', 'editText', 'editSourceUrl'] as const;

const SHOWN = [
  'item',
  'isEditing',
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
