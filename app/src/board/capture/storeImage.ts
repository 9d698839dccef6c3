import type { BoardItem } from '../../records/card/boardItem';
import { hasRoom } from '../../storage/hasRoom';
import { idEquals } from '../../utils/taskIdentity';
import type { StoredBoardState } from '../state/useStoredBoard';
import {
  compressPicture,
  loadPicture,
  PictureTooLarge,
  readDataUrl,
  shrinkPicture,
} from './pictures';

type ImageOptions = {
  setItems: StoredBoardState['setItems'];
  compressImages: boolean;
  /** Whose account takes the picture, if any does. */
  uploadUserId: string | null;
  /** Whether the user hears of a full storage. */
  notifyError: boolean;
};

/** `gone` is a card that was deleted meanwhile. */
type Outcome = 'stored' | 'refused' | 'unreadable' | 'too-large' | 'gone';

/** What tasks and cards still need when a picture has taken its place. */
const RESERVED_CHARACTERS = 250_000;

/** Shows a picture at once and stores it when it is ready. A card that cannot be kept goes again. */
export async function storeImage(
  card: BoardItem,
  file: File,
  { setItems, compressImages, uploadUserId, notifyError }: ImageOptions,
): Promise<Outcome> {
  let picture: HTMLImageElement;
  try {
    picture = await loadPicture(file);
  } catch (error) {
    return error instanceof PictureTooLarge ? 'too-large' : 'unreadable';
  }
  const preview = URL.createObjectURL(file);
  const firstStage = uploadUserId ? 'uploading' : 'processing';
  const pending: BoardItem = {
    ...card,
    content: preview,
    isUpload: false,
    isImagePending: true,
    imageLoadingStage: compressImages ? 'compressing' : firstStage,
  };
  let isKnown = false;
  setItems(
    (items) => {
      isKnown = items.some(({ id }) => idEquals(id, card.id));
      return isKnown ? items : [pending, ...items];
    },
    { notifyError: false },
  );
  // The window before this one stored it, and had no time left to say so.
  if (isKnown) return 'stored';

  const outcome = await store().catch((error): Outcome => {
    console.warn('Failed to read a picture:', error);
    return 'unreadable';
  });
  URL.revokeObjectURL(preview);
  if (outcome !== 'stored') {
    setItems((items) => items.filter(({ id }) => !idEquals(id, card.id)), { notifyError: false });
  }
  return outcome;

  async function store(): Promise<Outcome> {
    const image = compressImages
      ? await compressPicture(picture, file).catch((error) => {
          console.warn('Failed to compress a picture:', error);
          return file;
        })
      : file;
    if (uploadUserId && navigator.onLine) {
      change({ imageLoadingStage: 'uploading' });
      const path = await upload(image, uploadUserId, card.filename);
      if (path) {
        const kept = finish({ content: path, sourceUrl: path, isUpload: true }, notifyError);
        if (kept !== 'stored') takeBack(path);
        return kept;
      }
    }
    change({ imageLoadingStage: 'processing' });
    const first = finish({ content: await readDataUrl(image) }, false);
    const isStored = first === 'stored';
    if (first === 'gone' || (isStored && hasRoom(RESERVED_CHARACTERS))) return first;
    // A smaller picture is better than none, and than a storage that takes no more tasks.
    const smaller = await shrinkPicture(picture, file, compressImages ? 800 : 1600);
    if (isStored && smaller.size >= image.size) return first;
    const second = finish({ content: await readDataUrl(smaller) }, notifyError);
    return isStored ? first : second;
  }

  function finish(fields: Partial<BoardItem>, notifyError: boolean): Outcome {
    const updatedAt = new Date().toISOString();
    return change({ ...fields, isImagePending: false, updatedAt }, notifyError);
  }

  function change(fields: Partial<BoardItem>, notifyError = false): Outcome {
    let outcome: Outcome = 'gone';
    const isStored = setItems(
      (items) =>
        items.map((item) => {
          if (!idEquals(item.id, card.id)) return item;
          outcome = 'stored';
          const { imageLoadingStage, ...known } = item;
          return { ...known, ...fields };
        }),
      { notifyError },
    );
    return isStored ? outcome : 'refused';
  }
}

/** Late, since most pictures stay on this device. */
const loadCloudImages = () => import('../../services/cloudImages');

/** Answers the file's path, or null when the picture has to stay on this device. */
async function upload(image: Blob, userId: string, name?: string): Promise<string | null> {
  try {
    const { checkStorageQuota, uploadImage } = await loadCloudImages();
    const quota = await checkStorageQuota(userId, image.size);
    if (quota.error !== null) throw quota.error;
    if (quota.isExceeded) throw new Error('The account is full');
    const answer = await uploadImage(image, userId, name);
    if (answer.error !== null) throw answer.error;
    return answer.path;
  } catch (error) {
    console.warn('A picture stays on this device:', error);
    return null;
  }
}

/** Without its card, nobody would ever find the file there. */
async function takeBack(path: string) {
  const { deleteImage } = await loadCloudImages();
  await deleteImage(path);
}
