/**
 * Names that are agreed with others: scripts, the desktop application and later modules may call them,
 * even if nothing in this repository does. Don't remove them, and don't change their arguments and
 * results. No file imports this list, but the check for unused code (`knip`) starts from it, and so
 * keeps what is listed. An entry with `as` is known to others by its second name.
 */

export {
  CircleAlertIcon as ErrorIcon,
  ExternalLinkIcon as OpenLinkIcon,
  FolderInputIcon as MoveToTabIcon,
} from 'lucide-react';
export {
  SUBTASK_PREFIX_REGEX,
  stripMarkdownSyntax,
} from '../supabase/functions/_shared/brainDumpInput';
export { createThoughtImageItem } from './board/gallery/galleryImages';
export { MarkdownParagraph } from './board/text/createMarkdownComponents';
export { getThoughtNumberWidth as getTagLabelWidth } from './board/thoughts/getThoughtNumberWidth';
export { getItemSortTime } from './board/view/boardViewEntry';
export { bindSiteHeader as initSiteShell } from './content/siteShell/bindSiteHeader';
export { eventKeyToken, normalizeAcceleratorKey } from './dashboard/widget/matchesAccelerator';
export { WidgetDragBar } from './dashboard/widget/WidgetWindow';
export { isTabletSafari } from './hooks/getTabletSafariClass';
export { useFlashId as useTransientValue } from './hooks/useFlashId';
export { resolveThemeMode } from './hooks/useTheme';
export { hasTouchInput, useTouchDevice as useHasTouchInput } from './hooks/useTouchDevice';
export {
  formatBoardItemLines,
  formatCycleSection,
  formatEnergyMenuSection,
  formatTaskSection,
  groupTasksByDate,
} from './records/buildMarkdownExport';
export { unarchiveItem } from './records/card/boardArchive';
export { validDateOr } from './records/card/boardItem';
export { localDateKey } from './records/cycle/cyclePhase';
export { energyCategoryKey, energyEntryId } from './records/energy/energyCategories';
export { isLegacyXpKey as isXpStorageKey } from './records/experience';
export {
  getCanonicalVideoUrl as canonicalBilibiliVideoUrl,
  isVideoShortLink as isBilibiliShortUrl,
} from './records/media/videoLinks';
export { isPlaceholderVideoCover } from './records/media/videoMetadata';
export {
  getCandidateDate,
  getCandidateDateKey,
  getCandidateDetailLabel as getCandidateSubtitle,
  timestampDateKey,
} from './records/reference/referenceCandidates';
export { extractItemLinks } from './records/reference/referenceGraph';
export { parseTaskReferenceUrl as getTaskIdFromReferenceUrl } from './records/reference/referenceLinks';
export {
  findReferenceTrigger as findMentionQuery,
  replaceBoardLinkInText as relinkBoardReferenceText,
} from './records/reference/referenceText';
export {
  getReferenceAvailability as getBoardItemReferenceStatus,
  resolveReference as resolveReferenceTarget,
} from './records/reference/resolveReference';
export {
  buildBoardPermalink as getBoardItemWebUrl,
  buildTaskPermalink as getTaskWebUrl,
} from './records/reference/tavrin-permalinks';
export {
  maskReferenceLinks,
  parseLeadingDatePhrase,
} from './records/task/captureParser';
export {
  applyJobResult,
  cleanJobTitle,
  getCanonicalJobUrl,
  isUsefulJobTitle,
  parseJobPage,
  resolveJobMetadata,
  shouldResolveJobMetadata,
} from './references/link-metadata/jobSite';
export {
  LINK_METADATA_RETRY_MS,
  mergeLinkMetadata,
} from './references/link-metadata/mergeMetadata';
export { getMetadataCacheKeys } from './references/link-metadata/metadataCache';
export { resolveMusicMetadata } from './references/link-metadata/musicSource';
export {
  applyNoteFallback,
  isUsefulNoteTitle,
  parseNotePage,
  resolveNoteMetadata,
  shouldResolveNoteMetadata,
} from './references/link-metadata/noteSite';
export {
  applyRecipeFallback,
  cleanRecipeTitle,
  isCaptchaTitle,
  isUsefulRecipeTitle,
  parseRecipePage,
  resolveRecipeMetadata,
  shouldResolveRecipeMetadata,
} from './references/link-metadata/recipeSite';
export { getWebUrl as getServiceUrl } from './services/getWebUrl';
export { createTick as decodeTickSample } from './services/sounds';
export { renameReferenceInTaskLists } from './services/storedReferences';
export { mergeDuplicateTaskFields } from './storage/dedupeArchivedTasks';
export { useDeletionState as useBoardDeletionState } from './storage/useDeletionState';
export {
  getStableMetaSignature,
  parseStoredJson,
} from './sync/known/buildSyncPatch';
export { hashSyncedValues } from './sync/known/syncHashes';
export type {
  SyncDeltaManifest,
  SyncPullPage,
  SyncPullRequest,
} from './sync/known/wireRecords';
export {
  countArrayChanges,
  countObjectChanges,
  stripVolatileFields,
} from './sync/merge/countChanges';
export { mergeSubtasks } from './sync/merge/mergeSyncedItems';
export { COMPACT_SYNC_KEYS } from './sync/receive/compactStrings';
export { shuffleWith } from './tools/energy/bingo/bingoCard';
export {
  deriveThoughtId,
  reframerLanguage,
  resolveThoughtTags,
} from './tools/reframer/reframerThoughts';
export { compareBoardClocks } from './utils/boardSync';
export {
  formatDateParts,
  formatItemDateDisplay,
  isDateOnlyString,
  parseCnNum,
} from './utils/dateUtils';
export { ALLOWED_EXTERNAL_SCHEMES } from './utils/urlUtils';
