import type { BoardItem, BoardItemId } from '../../records/card/boardItem';
import { type DraftKey, findDraft, storeDraft } from '../../storage/drafts';
import { holdLock } from '../../storage/holdLock';
import { parseOr } from '../../storage/storedText';

/**
 * The name of the cache that holds copies of pictures until they are stored. The names of their
 * locks begin with it, too.
 */
const STORE = 'tavrin-pending-images';

/** The card that a picture becomes. A picture of a thought becomes none, but tells to which card the thought belongs. */
type ImageCard = BoardItem & { thoughtOn?: BoardItemId };

export type AddImage = (file: File, turn?: Promise<unknown>) => Promise<void>;

/**
 * Adds pictures one after the other, since each takes much memory. All of them are handed over at once, so that a copy
 * of each is kept while it waits for its turn.
 */
export const addImages = (files: readonly File[], add: AddImage): Promise<unknown> =>
  files.reduce<Promise<unknown>>(
    (turn, file) => Promise.all([turn, add(file, turn)]),
    Promise.resolve(),
  );

/**
 * Keeps a copy of a picture while it waits for its turn and `store` adds it to the board. If the window is closed
 * meanwhile, the next one goes on with the copy. `store` returns whether the copy is no longer needed.
 */
export async function guardImage(
  card: ImageCard,
  file: File,
  turn: Promise<unknown> | undefined,
  store: () => Promise<boolean>,
) {
  await holdLock(getLockName(card), async () => {
    // If there is no room for the copy, the picture gets lost only if the window closes too early.
    const keeping = keep(card, file).catch(console.warn);
    await turn;
    const isDone = await store();
    await keeping;
    if (isDone) await drop(card);
  });
}

/** Adds the pictures to the board that a window was closed with before they were stored. */
export async function resumeImages(store: (card: ImageCard, file: File) => Promise<boolean>) {
  if (!window.caches || !(await caches.has(STORE))) return;
  const cache = await caches.open(STORE);
  for (const { url } of await cache.keys()) {
    const kept = await readKept(url);
    if (!kept) continue;
    const { card, file } = kept;
    await holdLock(
      getLockName(card),
      async () => {
        // Another window may have stored the picture meanwhile.
        if ((await cache.match(url)) && (await store(card, file))) await drop(card);
      },
      { ifAvailable: true },
    );
  }
}

/**
 * The card isn't stored before its picture is. What the user changes in it until then, such as a new
 * thought, is kept as a draft.
 */
export function keepPendingCard({
  content,
  isUpload,
  isImagePending,
  imageLoadingStage,
  ...changed
}: BoardItem) {
  if (isImagePending && changed.updatedAt)
    storeDraft(getDraftKey(changed), JSON.stringify(changed));
}

async function keep(card: BoardItem, file: File) {
  const headers = {
    'content-type': file.type,
    // Headers may only contain Latin letters.
    'x-card': encodeURIComponent(JSON.stringify(card)),
    'x-modified': String(file.lastModified),
  };
  // Pages without a secure origin have no caches.
  const cache = await window.caches?.open(STORE);
  await cache?.put(getAddress(card), new Response(file, { headers }));
}

async function readKept(address: string) {
  const answer = await caches.match(address, { cacheName: STORE });
  if (!answer) return;
  const { headers } = answer;
  const pasted: ImageCard = JSON.parse(decodeURIComponent(headers.get('x-card') ?? ''));
  const card: ImageCard = {
    ...pasted,
    ...parseOr<Partial<BoardItem>>(await findDraft(getDraftKey(pasted)), {}),
  };
  const options = {
    type: headers.get('content-type') ?? '',
    lastModified: Number(headers.get('x-modified')),
  };
  return { card, file: new File([await answer.blob()], card.filename ?? '', options) };
}

async function drop(card: BoardItem) {
  storeDraft(getDraftKey(card), null);
  const cache = await window.caches?.open(STORE);
  await cache?.delete(getAddress(card));
}

const getDraftKey = ({ id }: Pick<BoardItem, 'id'>): DraftKey => `board-picture-draft:${id}`;

const getLockName = ({ id }: BoardItem) => `${STORE}-${id}`;

/** The key of a picture in the cache, which has to be a web address. No request is ever sent there. */
const getAddress = ({ id }: BoardItem) => `https://tavrin.invalid/${encodeURIComponent(id)}`;
