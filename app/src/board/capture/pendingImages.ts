import type { BoardItem } from '../../records/card/boardItem';
import { readDraft, storeDraft } from '../../storage/drafts';
import { holdLock } from '../../storage/holdLock';
import { parseOr } from '../../storage/storedText';

/** Names the cache that outlives a window with pictures on their way, and their locks. */
const STORE = 'tavrin-pending-images';

/**
 * Keeps a picture safe while it is on its way into the board: should the window close, the next one
 * goes on with it. `store` answers whether the picture needs no more care.
 */
export async function guardImage(card: BoardItem, file: File, store: () => Promise<boolean>) {
  await holdLock(getLockName(card), async () => {
    // Without room for it, the picture is safe from all but a window that closes.
    const keeping = keep(card, file).catch(console.warn);
    const isDone = await store();
    await keeping;
    if (isDone) await drop(card);
  });
}

/** Goes on with the pictures that no window cares for any more. */
export async function resumeImages(store: (card: BoardItem, file: File) => Promise<boolean>) {
  if (!window.caches || !(await caches.has(STORE))) return;
  const cache = await caches.open(STORE);
  for (const { url } of await cache.keys()) {
    const kept = await readKept(url);
    if (!kept) continue;
    const { card, file } = kept;
    await holdLock(
      getLockName(card),
      async () => {
        // Another window may have brought it home since.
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
    // Headers take no letters but Latin ones.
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
  const pasted: BoardItem = JSON.parse(decodeURIComponent(headers.get('x-card') ?? ''));
  const card: BoardItem = {
    ...pasted,
    ...parseOr<Partial<BoardItem>>(readDraft(getDraftKey(pasted)), {}),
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

const getDraftKey = ({ id }: Pick<BoardItem, 'id'>) => `board-picture-draft:${id}`;

const getLockName = ({ id }: BoardItem) => `${STORE}-${id}`;

/** A cache takes web addresses only, also on a page from a file. Nobody ever asks for this one. */
const getAddress = ({ id }: BoardItem) => `https://tavrin.invalid/${encodeURIComponent(id)}`;
