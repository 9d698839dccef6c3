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
  /** The user to whose account the picture is uploaded; null if pictures are stored in their cards. */
  uploadUserId: string | null;
  /** Whether the user is told if storage is full. */
  notifyError: boolean;
};

/** `refused`: storage has no room. `gone`: the card was deleted meanwhile. */
type Outcome = 'stored' | 'refused' | 'unreadable' | 'too-large' | 'gone';

/** How many characters a picture has to leave free in page storage for tasks and other cards. */
const RESERVED_CHARACTERS = 250_000;

/**
 * Shows a picture on the board at once, and stores it when it is ready. If that fails, its card is
 * removed again.
 */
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
  // Another window had stored the picture, but was closed before it could delete the copy.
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
    // The picture did not fit, or has left too little room for tasks: a smaller one is tried.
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

/** Loaded only when it is needed, since most pictures are not uploaded. */
const loadCloudImages = () => import('../../services/cloudImages');

/**
 * Uploads a picture. Returns the path of the file, or null if that failed. The card then holds the whole
 * picture, which reaches the other devices with it.
 */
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
    console.warn('A picture was not uploaded, so its card holds it:', error);
    return null;
  }
}

/** Deletes an uploaded picture whose card could not be stored, since no card would ever show it. */
async function takeBack(path: string) {
  const { deleteImage } = await loadCloudImages();
  await deleteImage(path);
}
