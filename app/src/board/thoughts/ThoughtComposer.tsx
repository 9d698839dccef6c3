import { ArrowUpIcon, LoaderCircleIcon, XIcon } from 'lucide-react';
import {
  type ClipboardEvent,
  useContext,
  useEffect,
  useEffectEvent,
  useRef,
  useState,
} from 'react';
import { useTranslation } from 'react-i18next';
import { usePageLeave } from '../../hooks/usePageLeave';
import type { BoardItemId, ThoughtImage } from '../../records/card/boardItem';
import { BoardItemsContext } from '../../references/BoardItemsContext';
import {
  composerFormClass,
  composerSendButtonClass,
  keepComposerFocus,
} from '../../ui/ComposerInput';
import { createUuid } from '../../utils/createUuid';
import { idEquals } from '../../utils/taskIdentity';
import { findControl } from '../../writing/stayInField';
import { isImageFile, readPaste } from '../capture/capturedContent';
import { ImageInputButton } from '../capture/ImageInputButton';
import { type AddImage, addImages, guardImage } from '../capture/pendingImages';
import { isReleased } from '../state/heldCards';
import { ThoughtField } from './ThoughtField';
import {
  addThoughtPicture,
  changeThoughtDraft,
  readThoughtDraft,
  useThoughtDraft,
} from './thoughtDrafts';

type ThoughtComposerProps = {
  itemId: BoardItemId;
  /** Returns false if the thought could not be stored. */
  onSave: (text: string, images?: readonly ThoughtImage[]) => boolean;
  onClose: (end: { isSaved: boolean; keepsFocus: boolean }) => void;
};

/**
 * The form for a new thought. If it is closed without saving, the draft is there again the next
 * time.
 */
export function ThoughtComposer({ itemId, onSave, onClose }: ThoughtComposerProps) {
  const { t } = useTranslation();
  const { content, images } = useThoughtDraft(itemId);
  /** Pictures that are still being made smaller. Each tells whether that went well. */
  const [newPictures, setNewPictures] = useState<readonly Promise<boolean>[]>([]);
  /** The text of a thought that was sent and waits for its pictures. */
  const [sentText, setSentText] = useState<string>();
  const [hasFailed, setFailed] = useState(false);
  const ref = useRef<HTMLFormElement>(null);
  const isSaved = useRef(false);
  const canSave = Boolean(content.trim() || images.length || newPictures.length);

  const save = (keepsFocus: boolean) => {
    const { content, images } = readThoughtDraft(itemId);
    if (!onSave(content, images.length ? images : undefined)) return;
    isSaved.current = true;
    changeThoughtDraft(itemId, () => ({ content: '', images: [] }));
    // A thought that had to wait for a picture may have closed already, and another editor opened.
    if (ref.current) onClose({ isSaved: true, keepsFocus });
  };

  const send = async () => {
    if (!newPictures.length) return save(true);
    setSentText(content);
    const areAdded = await Promise.all(newPictures);
    setSentText(undefined);
    // Whoever has written on since has not finished.
    const isFinished = readThoughtDraft(itemId).content === content;
    if (isFinished && areAdded.every(Boolean)) save(ref.current?.matches(':focus-within') ?? false);
  };

  const pressed = useRef<EventTarget>(null);
  const leave = useEffectEvent(({ target }: Event) => {
    // Whoever selects a line often lets go beside the field.
    const isSelecting = ref.current?.contains(pressed.current as Node | null);
    // A press on the message that offers to undo something, or on the board's title, leaves the focus
    // here, too.
    const isInside = (target as Element).closest(
      '[data-board-mention-popup], [data-opens], [data-board-undo], .module-title-toggle',
    );
    const form = ref.current;
    if (isInside || isSelecting || findControl(target) || form?.contains(target as Node)) return;
    // A field that is removed does not say that it lost the focus, and its card may wait for that.
    if (!form?.closest('article')?.contains(target as Node)) {
      form?.querySelector<HTMLElement>(':focus')?.blur();
    }
    onClose({ isSaved: false, keepsFocus: false });
  });
  useEffect(() => {
    const note = ({ target }: Event) => {
      pressed.current = target;
    };
    document.addEventListener('pointerdown', note, true);
    // Not earlier: without this form, what is below moves up and would miss the rest of the press.
    document.addEventListener('click', leave, true);
    return () => {
      document.removeEventListener('pointerdown', note, true);
      document.removeEventListener('click', leave, true);
    };
  }, []);

  // If another window has deleted the card, its draft could never be found again, so the thought is
  // saved, which also brings the card back.
  const items = useContext(BoardItemsContext);
  usePageLeave(() => {
    const isGone = !items.some(({ id }) => idEquals(id, itemId));
    if (!isSaved.current && isGone && !isReleased(itemId)) save(false);
  });

  const addPicture: AddImage = async (file, turn) => {
    const picture = { id: createUuid(), filename: file.name, thoughtOn: itemId };
    let isAdded = false;
    const adding = guardImage({ ...picture, type: 'image', content: '' }, file, turn, async () => {
      isAdded = await addThoughtPicture(itemId, file);
      setFailed(!isAdded);
      return true;
    }).then(() => isAdded);
    setNewPictures((pictures) => [...pictures, adding]);
    await adding;
    setNewPictures((pictures) => pictures.filter((picture) => picture !== adding));
  };

  const paste = async (event: ClipboardEvent) => {
    const pictures = readPaste(event.clipboardData, true)?.files?.filter(isImageFile);
    if (!pictures) return;
    event.preventDefault();
    await addImages(pictures, addPicture);
  };

  return (
    <form
      ref={ref}
      className="min-w-0 flex-1"
      onSubmit={(event) => {
        event.preventDefault();
        void send();
      }}
    >
      {/* biome-ignore lint/a11y/noStaticElementInteractions: it only keeps the focus. */}
      <div
        className={`${composerFormClass} py-1 ps-3 pe-1 text-note`}
        onMouseDown={keepComposerFocus}
      >
        <ThoughtField
          itemId={itemId}
          value={content}
          placeholder={t('pasteBoard.thoughts.placeholderShort')}
          onChange={(text) => changeThoughtDraft(itemId, () => ({ content: text }))}
          onSave={send}
          onCancel={() => onClose({ isSaved: false, keepsFocus: true })}
          onPaste={paste}
          className="py-1.5"
        />
        <ImageInputButton label={t('pasteBoard.actions.addImage')} onAddImage={addPicture} />
        <button
          type="submit"
          aria-label={t('pasteBoard.thoughts.save')}
          disabled={!canSave}
          className={composerSendButtonClass}
        >
          {sentText === content ? (
            <LoaderCircleIcon className="size-4 motion-safe:animate-spin" />
          ) : (
            <ArrowUpIcon className="size-4" />
          )}
        </button>
      </div>
      {images.length > 0 && (
        <ul className="mt-2 flex flex-wrap gap-2">
          {images.map((image) => (
            <li key={image.id} className="relative">
              <img
                src={image.src}
                alt={image.name}
                className="size-20 rounded-control border border-line object-cover"
              />
              <button
                type="button"
                aria-label={`${t('pasteBoard.thoughts.removeImage')} ${image.name}`}
                onClick={() => {
                  changeThoughtDraft(itemId, (draft) => ({
                    images: draft.images.filter(({ id }) => id !== image.id),
                  }));
                  // The focus would get lost with the button.
                  ref.current?.querySelector<HTMLElement>('[data-board-mention]')?.focus();
                }}
                className="touch-target press absolute -end-1.5 -top-1.5 grid size-6 place-items-center rounded-full border border-line bg-raised text-muted shadow-sm"
              >
                <XIcon className="size-3.5" />
              </button>
            </li>
          ))}
        </ul>
      )}
      {hasFailed && (
        <p role="alert" className="mt-1.5 text-danger-ink text-hint">
          {t('pasteBoard.thoughts.imageError')}
        </p>
      )}
    </form>
  );
}
