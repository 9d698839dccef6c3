import { type RefObject, useEffect, useEffectEvent, useLayoutEffect } from 'react';
import { useTranslation } from 'react-i18next';
import { loseUndos, withoutCounting, withUndoSequence } from '../../hooks/useIsLatestUndo';
import { useStableFunctions } from '../../hooks/useStableFunctions';
import { ARCHIVED_PARTITION_ID } from '../../records/card/boardArchive';
import type { BoardItem, BoardItemId } from '../../records/card/boardItem';
import { ALL_TAB_ID } from '../../records/card/boardTabs';
import { getFirstLinkMetadata } from '../../references/link-metadata/placeholderMetadata';
import type { PlaySound } from '../../services/useSound';
import { idEquals } from '../../utils/taskIdentity';
import type { BoardDialogs } from '../state/useBoardDialogs';
import type { BoardHistory } from '../state/useBoardHistory';
import type { StoredBoardState } from '../state/useStoredBoard';
import { addThoughtPicture } from '../thoughts/thoughtDrafts';
import { type Captured, isImageFile, isTextFile } from './capturedContent';
import { copyCard } from './copyCard';
import { createCapturedCard } from './createCapturedCard';
import { addImages, guardImage, keepPendingCard, resumeImages } from './pendingImages';
import { readTextFile } from './readTextFile';
import { storeImage } from './storeImage';
import { useDrops } from './useDrops';
import { usePastes } from './usePastes';

type CaptureOptions = {
  board: Pick<StoredBoardState, 'items' | 'setItems' | 'activeTab' | 'isArchiveView'>;
  history: Pick<BoardHistory, 'recordNewCard'>;
  /** The element that shows the board: the large view while it is open, else its module. */
  surfaceRef: RefObject<HTMLElement | null>;
  /** Whether only a preview of one card is shown. Like the archive, it takes nothing new. */
  isPreview: boolean;
  /** Whether a single card is shown, in a preview or on its page, so that no new one is in sight. */
  isDetail: boolean;
  isLayoutEditing: boolean;
  isTabDragged: boolean;
  isSearchFocused: boolean;
  compressImages: boolean;
  /** The user to whose account pictures are uploaded; null while they are stored in their cards. */
  uploadUserId: string | null;
  /** Gets the id of each new card, so that the list can scroll to it. */
  lastAddedId: RefObject<BoardItemId | null>;
  /** Puts a text that storage has refused into the composer, after what it holds already. */
  keepText: (text: string) => void;
  fetchItemMetadataNow: (id: BoardItemId, content: string) => void;
  showCopied: (copyKey: string) => void;
  showToast: BoardDialogs['showToast'];
  playSound: PlaySound;
};

/** Larger pictures are refused, since they would take more memory than a phone has. */
const LARGEST_IMAGE_BYTES = 50_000_000;
/** Larger text files are refused, since page storage holds some five million characters in all. */
const LARGEST_TEXT_BYTES = 4_000_000;

/** Longer texts are not put into the composer, since they would block the page. */
const LONGEST_DRAFT = 100_000;

/** Adds cards from texts, pictures, pastes and drops, and copies cards to the clipboard. */
export function useCapture({
  board: { items, setItems, activeTab, isArchiveView },
  history,
  surfaceRef,
  isPreview,
  isDetail,
  isLayoutEditing,
  isTabDragged,
  isSearchFocused,
  compressImages,
  uploadUserId,
  lastAddedId,
  keepText,
  fetchItemMetadataNow,
  showCopied,
  showToast,
  playSound,
}: CaptureOptions) {
  const { t } = useTranslation();
  const isClosed = isPreview || isArchiveView;
  const partition = [ALL_TAB_ID, ARCHIVED_PARTITION_ID].includes(activeTab) ? undefined : activeTab;

  const functions = useStableFunctions({
    /**
     * Adds a card and returns whether it was stored. The details of its link are looked up
     * afterwards.
     */
    addItemFromText(text: string, isSent = false): boolean {
      let card: BoardItem | null = null;
      const isStored = setItems((items) => {
        card = createCapturedCard(text, {
          id: getFreeId(items),
          now: new Date().toISOString(),
          partition,
          describeLink: getFirstLinkMetadata,
          imageName: t('pasteBoard.item.networkImage'),
        });
        return card ? [card, ...items] : items;
      });
      const added = card as BoardItem | null;
      if (!isStored || !added) return false;
      history.recordNewCard(added.id, isSent ? text : undefined);
      lastAddedId.current = added.id;
      if (added.type === 'text') fetchItemMetadataNow(added.id, added.content);
      confirmCard(added.type === 'text' ? 'click' : 'success');
      return true;
    },

    async processImageFile(file: File, turn?: Promise<unknown>): Promise<void> {
      if (!(file instanceof File)) return console.warn('No picture, but', file);
      if (file.size > LARGEST_IMAGE_BYTES) return refuse('imageTooLarge');
      const now = new Date();
      const card: BoardItem = {
        // A random part keeps the ids apart: several pictures may come in one millisecond, and no
        // other window knows of them yet.
        id: now.getTime() + Math.random(),
        type: 'image',
        content: '',
        filename: file.name || t('pasteBoard.item.pastedImageExt'),
        createdAt: now.toISOString(),
        ...(file.lastModified && { sourceModifiedAt: new Date(file.lastModified).toISOString() }),
        pinned: false,
        ...(partition !== undefined && { partition }),
      };
      // While the picture is being prepared, the undo key must not take back something older instead.
      loseUndos([withUndoSequence({})]);
      await guardImage(card, file, turn, () => keepImage(card, file));
    },

    async copyItemToClipboard(text: string, copyKey: string, itemType: BoardItem['type']) {
      try {
        await copyCard(text, itemType);
      } catch (error) {
        console.error(t('common.copyFailed'), error);
        playSound('error');
        return;
      }
      playSound('success');
      showCopied(copyKey);
    },
  });
  const { addItemFromText, processImageFile } = functions;

  /**
   * Stores a picture. Returns false if there was no room for it: its copy is kept then, and tried
   * again at the next start.
   */
  async function keepImage(card: BoardItem, file: File, isResumed = false): Promise<boolean> {
    if (!isResumed) lastAddedId.current = card.id;
    const outcome = await storeImage(card, file, {
      // The picture counts once it is there for good.
      setItems: (...update) => withoutCounting(() => setItems(...update)),
      compressImages,
      uploadUserId,
      notifyError: !isResumed,
    });
    if (outcome === 'stored') {
      if (!isResumed) history.recordNewCard(card.id);
      confirmCard('success');
    } else if (outcome === 'too-large') refuse('imageTooLarge');
    else if (outcome === 'unreadable') refuse('imageUnreadable');
    else if (outcome === 'refused' && !isResumed) playSound('error');
    return outcome !== 'refused';
  }

  function confirmCard(sound: 'click' | 'success') {
    playSound(sound);
    if (isDetail || isArchiveView) showToast(t('pasteBoard.capture.added'), 'success');
  }

  function refuse(reason: 'imageTooLarge' | 'imageUnreadable' | 'textTooLarge' | 'unsupported') {
    showToast(t(`pasteBoard.capture.${reason}`), 'error');
    playSound('error');
  }

  const take = async ({ text = '', files = [] }: Captured) => {
    const refused: string[] = [];
    const addText = (text: string) => {
      const isAdded = !text.trim() || addItemFromText(text);
      if (!isAdded && text.length <= LONGEST_DRAFT) refused.push(text);
    };
    addText(text);
    const adding = addImages(files.filter(isImageFile), processImageFile);
    for (const file of files) {
      if (isImageFile(file)) continue;
      if (!isTextFile(file)) refuse('unsupported');
      else if (file.size > LARGEST_TEXT_BYTES) refuse('textTooLarge');
      else addText(await readTextFile(file));
    }
    if (refused.length) keepText(refused.join('\n'));
    await adding;
  };

  const offer = (captured: Captured) =>
    showToast(t('pasteBoard.capture.notAdded'), 'info', {
      label: t('pasteBoard.capture.addToBoard'),
      run: () => void take(captured),
    });

  useLayoutEffect(() => items.forEach(keepPendingCard), [items]);
  const resume = useEffectEvent(() => {
    resumeImages(async (card, file) => {
      if (card.thoughtOn === undefined) return keepImage(card, file, true);
      await addThoughtPicture(card.thoughtOn, file);
      return true;
    }).catch(console.warn);
  });
  useEffect(() => {
    if (!isPreview) resume();
  }, [isPreview]);

  usePastes({
    surfaceRef,
    isShut: isLayoutEditing || isSearchFocused,
    onPaste: isClosed ? offer : take,
  });
  const isDraggingOver = useDrops({
    surfaceRef,
    isShut: isClosed || isLayoutEditing || isTabDragged,
    onDrop: take,
  });
  return { ...functions, isDraggingOver };
}

/**
 * The current time as an id or, if that is taken, the next free number: two cards may come in one
 * millisecond.
 */
function getFreeId(items: readonly BoardItem[]): number {
  let id = Date.now();
  while (items.some((item) => idEquals(item.id, id))) id += 1;
  return id;
}
