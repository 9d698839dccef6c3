/*
 * Runs the capture of pastes, drops and chosen pictures in a real browser. A small board connects
 * the hook to the stored cards, and the tests send it synthetic clipboard and drag events. They
 * then wait for the outcome in local storage, which holds the finished cards, or on the screen, in
 * the sounds and in the calls of the image service. The tests that compare the whole board need
 * storage without cards at their start.
 */
import { useRef, useState } from 'react';
import { beforeEach, expect, test, vi } from 'vitest';
import { page } from 'vitest/browser';
import { render } from 'vitest-browser-react';
import { fillStorage } from '../../../../tests/page/fillStorage';
import type { BoardItem, BoardItemId } from '../../records/card/boardItem';
import { checkStorageQuota, deleteImage, uploadImage } from '../../services/cloudImages';
import type { PlaySound } from '../../services/useSound';
import { useStoredBoard } from '../state/useStoredBoard';
import { BoardDropOverlay } from './BoardDropOverlay';
import { ImageInputButton } from './ImageInputButton';
import { useCapture } from './useCapture';

// With `spy`, the functions of the module keep their real behaviour until a test replaces one of
// them through `vi.mocked`.
vi.mock(import('../../services/cloudImages'), { spy: true });

const playSound = vi.fn() as unknown as PlaySound;
/**
 * Reads what was stored and not the state of React, so a card counts only once it has been
 * written. Before the first write, the list is empty.
 */
const readBoard = (): BoardItem[] => JSON.parse(localStorage.getItem('nefo-pasteboard') ?? '[]');
const contents = () => readBoard().map(({ content }) => content);
const sounds = () => vi.mocked(playSound).mock.calls.flat();
// Without `void`, the hook would return the mock, and Vitest calls a function that is returned
// here as the cleanup after the test.
beforeEach(() => void vi.mocked(playSound).mockClear());

/** The first characters of each content that a card on the screen has had. */
const shown = new Set<string>();

function Board({
  compressImages = true,
  isSearchFocused = false,
  uploadUserId = null as string | null,
}) {
  const board = useStoredBoard();
  const surfaceRef = useRef<HTMLElement>(null);
  const lastAddedId = useRef<BoardItemId | null>(null);
  // Typing does not change the draft, as the handler of the field is empty. Whatever appears there
  // was put in through `keepText`.
  const [draft, keepText] = useState('');
  const [message, showToast] = useState('');
  const [copied, showCopied] = useState('');
  const capture = useCapture({
    board,
    history: { recordNewCard() {} },
    surfaceRef,
    lastAddedId,
    keepText,
    showToast,
    showCopied,
    playSound,
    compressImages,
    isSearchFocused,
    uploadUserId,
    isPreview: false,
    isDetail: false,
    isLayoutEditing: false,
    isTabDragged: false,
    // The details of links are not looked up here, so a card that is made from a link keeps to
    // what capture itself does.
    fetchItemMetadataNow: () => {},
  });
  // Noted while rendering, since the temporary address of a picture may be gone before a poll of
  // storage could see it. Nine characters are just enough for `blob:http`.
  for (const { content } of board.items) shown.add(content.slice(0, 9));
  return (
    <section ref={surfaceRef} className="relative h-96">
      <BoardDropOverlay isActive={capture.isDraggingOver} />
      <textarea aria-label="Draft" value={draft} onChange={() => {}} />
      <ImageInputButton label="Add images" onAddImage={capture.processImageFile} />
      <p role="status">{message || copied}</p>
      {board.items.map(({ id, type, content, filename }) =>
        type === 'image' ? (
          <button
            key={id}
            type="button"
            onClick={() => capture.copyItemToClipboard(content, 'copied', type)}
          >
            <img src={content} alt={filename} />
          </button>
        ) : (
          <p key={id}>{content}</p>
        ),
      )}
    </section>
  );
}

/** A picture of noise, which hardly gets smaller when it is compressed. */
async function paint(name: string, side: number, type = 'image/png'): Promise<File> {
  const canvas = new OffscreenCanvas(side, side);
  const pen = canvas.getContext('2d') as OffscreenCanvasRenderingContext2D;
  const picture = pen.createImageData(side, side);
  // `getRandomValues` fills at most 65,536 bytes per call, so the pixels are filled in pieces. A
  // side of 2000 makes 2000 × 2000 × 4 = 16,000,000 bytes, which takes 245 calls. `subarray`
  // shares the memory of the picture, and cuts the last piece to what is left.
  for (let at = 0; at < picture.data.length; at += 65_536) {
    crypto.getRandomValues(picture.data.subarray(at, at + 65_536));
  }
  pen.putImageData(picture, 0, 0);
  return new File([await canvas.convertToBlob({ type })], name, { type });
}

/**
 * A `DataTransfer` that a script creates stays readable after its event, so one object can serve
 * for a whole series of drag events.
 */
function carry(texts: Record<string, string>, files: readonly File[] = []): DataTransfer {
  const data = new DataTransfer();
  for (const [type, text] of Object.entries(texts)) data.setData(type, text);
  for (const file of files) data.items.add(file);
  return data;
}

function paste(data: DataTransfer, into: Element = document.body) {
  // The event has to bubble to reach listeners above its target, and to be cancelable so that
  // `defaultPrevented` can tell whether the board took it.
  const init = { clipboardData: data, bubbles: true, cancelable: true };
  const event = new ClipboardEvent('paste', init);
  into.dispatchEvent(event);
  return event;
}

/**
 * The element under the pointer matters, as the board leaves drops over text fields to these. By
 * default the event happens beside them.
 */
function drag(type: string, dataTransfer: DataTransfer, over: Element = document.body) {
  const event = new DragEvent(type, { dataTransfer, bubbles: true, cancelable: true });
  over.dispatchEvent(event);
  return event;
}

const image = (name: string) => page.getByRole('img', { name });
/**
 * Fifteen characters are the length of `data:image/webp`, so the format can be compared without
 * the picture's data.
 */
const kinds = () => contents().map((content) => content.slice(0, 15));

test('a large photo is shown at once, and stored as a smaller one', async () => {
  await render(<Board />);
  const photo = await paint('Sea.png', 2000);
  // Makes sure that the photo is really large. Had the noise been compressed well, the small size
  // at the end would prove nothing.
  expect(photo.size).toBeGreaterThan(10_000_000);
  paste(carry({}, [photo]));
  await expect.poll(kinds).toEqual(['data:image/webp']);
  // `shown` is not emptied between tests, so this says something only while no earlier test has
  // put a picture on the board.
  expect(shown.has('blob:http')).toBe(true);
  // Counts the characters of the data URL, which is what takes up room in storage, and not the
  // bytes of the picture.
  expect(contents()[0]?.length).toBeLessThan(1_000_000);
  expect(readBoard()[0]).toMatchObject({ filename: 'Sea.png', isImagePending: false });
  expect(readBoard()[0]).not.toHaveProperty('imageLoadingStage');
  expect(sounds()).toEqual(['success']);
});

test('a photo that storage has no room for is made smaller or, if that does not help, added at the next start', async () => {
  vi.spyOn(console, 'error').mockReturnValue();
  // Compression is switched off, so a WebP can only come from the attempt to make the picture fit.
  // Its pixels take 1200 × 1200 × 4 = 5.76 million bytes, and Base64 adds a third to the file,
  // while browsers usually give a page about five million characters.
  const window = await render(<Board compressImages={false} />);
  paste(carry({}, [await paint('Sea.png', 1200)]));
  await expect.poll(kinds).toEqual(['data:image/webp']);

  // Has to come after the first picture is stored. From now on a smaller version does not fit
  // either, so the next paste ends with the error sound.
  fillStorage();
  paste(carry({}, [await paint('Hill.png', 400)]));
  await expect.poll(sounds).toEqual(['success', 'error']);
  await expect.element(image('Hill.png')).not.toBeInTheDocument();
  await window.unmount();
  // Makes room again but leaves the cards, as if the user had come back later. `Object.keys`
  // returns a separate list, so removing entries does not make the loop skip any.
  for (const key of Object.keys(localStorage)) {
    if (key !== 'nefo-pasteboard') localStorage.removeItem(key);
  }
  await render(<Board />);
  // Hill.png had vanished from the screen, so its return shows that it was kept for the next
  // start. New cards go to the front.
  await expect
    .poll(() => readBoard().map(({ filename }) => filename))
    .toEqual(['Hill.png', 'Sea.png']);
});

// Each row has a part of the expected message and the file. Where the type is empty, the ending of
// the name has to decide what the file is. The SVG is tiny as a file but would have 60,000 ×
// 60,000 = 3.6 billion pixels, so the size of the file alone cannot reveal it.
test.each<[string, string, { name: string; type: string; content: BlobPart }]>([
  ['a damaged picture', "can't be opened", { name: 'a.heic', type: 'image/heic', content: 'text' }],
  [
    'a picture with too many pixels',
    'too large',
    {
      name: 'a.svg',
      type: 'image/svg+xml',
      content: '<svg xmlns="http://www.w3.org/2000/svg" width="60000" height="60000"/>',
    },
  ],
  ['a file of 100 MB', 'too large', { name: 'a.png', type: '', content: new Uint8Array(1e8) }],
  ['a long text', 'too long', { name: 'a.txt', type: '', content: new Uint8Array(5e6) }],
  ['another file', 'neither', { name: 'a.zip', type: '', content: 'x' }],
])('%s leads to a message and no card', async (_case, message, { name, type, content }) => {
  await render(<Board />);
  drag('drop', carry({}, [new File([content], name, { type })]));
  await expect.element(page.getByRole('status')).toHaveTextContent(message);
  // Checked after the message has appeared, since before that a missing card could also mean that
  // the file is still being read.
  expect(document.querySelector('img')).toBeNull();
  expect(contents()).toEqual([]);
});

const PAGE = 'https://a.example/page';
const PICTURE = 'https://a.example/sea.png';
/**
 * This content cannot be drawn as a picture, which does not matter: the rows that use it expect
 * the board to ignore the file.
 */
const picture = new File(['x'], 'Sea.png', { type: 'image/png' });
/**
 * The file has no type, so it counts as text only because of its ending.
 */
const notes = new File(['- Tea'], 'Notes.md');

// Each row has the data by type, the files and the expected contents, with the newest card first.
// In "words about a link", the text lacks the address, so that is added on a line of its own. In
// "text files, each a card", the path ends with the name of a file, so it does not count as words
// and makes no card.
test.each<[string, Record<string, string>, File[], string[]]>([
  ['words', { 'text/plain': ' Tea ' }, [], ['Tea']],
  [
    'a passage with a link stays whole',
    { 'text/plain': `See ${PAGE} now` },
    [],
    [`See ${PAGE} now`],
  ],
  [
    'a passage of a page, without the address of a link in it',
    { 'text/plain': 'Sea and hills', 'text/html': `Sea and <a href="${PAGE}">hills</a>` },
    [],
    ['Sea and hills'],
  ],
  ['a sentence without blanks', { 'text/plain': `看${PAGE}，很好` }, [], [`看${PAGE}，很好`]],
  [
    'words about a link',
    { 'text/plain': 'For Ann', 'text/uri-list': PAGE },
    [],
    [`For Ann\n${PAGE}`],
  ],
  [
    'several links',
    { 'text/plain': PAGE, 'text/uri-list': `${PAGE}\n${PAGE}/2` },
    [],
    [`${PAGE}\n${PAGE}/2`],
  ],
  ['words about a file', { 'text/plain': 'For Ann' }, [notes], ['- Tea', 'For Ann']],
  [
    'a picture of a page, as its address and not as a copy',
    { 'text/uri-list': PICTURE, 'text/html': `<img src="${PICTURE}">` },
    [picture],
    [PICTURE],
  ],
  [
    'a link that only the HTML contains',
    { 'text/html': '<a href="//b.example/">' },
    [],
    ['https://b.example/'],
  ],
  [
    'text files, each a card',
    { 'text/plain': '/home/Notes.md' },
    [notes, notes],
    ['- Tea', '- Tea'],
  ],
  ['a task', { 'text/plain': 'Tea', 'application/x-tavrin-task-drag': '1' }, [], []],
  ['data of another program', { 'text/plain': 'Tea', 'application/json': '{}' }, [], []],
])('dropped: %s', async (_case, texts, files, expected) => {
  await render(<Board />);
  drag('drop', carry(texts, files));
  await expect.poll(contents).toEqual(expected);
  // Cards that come from one drop are created almost at once, and still need different ids: two
  // files have to give two.
  expect(new Set(readBoard().map(({ id }) => id)).size).toBe(expected.length);
});

// The second column tells whether the paste goes into the text field, and the last whether the
// board keeps the browser from inserting it. The first row also shows that the indentation that
// its lines share is removed. The cells come with a picture, but in a field their text counts, so
// the board leaves the paste alone.
test.each<[string, boolean, Record<string, string>, File[], string[], boolean]>([
  ['text beside fields', false, { 'text/plain': ' - Tea\n - Cups\n' }, [], ['- Tea\n- Cups'], true],
  ['text in a field', true, { 'text/plain': 'Tea' }, [], [], false],
  ['words about a file', false, { 'text/plain': 'For Ann' }, [notes], ['- Tea', 'For Ann'], true],
  ['cells of a table in a field', true, { 'text/plain': '1\t2' }, [picture], [], false],
  ['a picture in a sentence', false, { 'text/plain': `Look: ${PICTURE}` }, [], [PICTURE], true],
])('pasted: %s', async (_case, isIntoField, texts, files, expected, isTaken) => {
  await render(<Board />);
  const field = page.getByRole('textbox', { name: 'Draft' }).element();
  const event = paste(carry(texts, files), isIntoField ? field : undefined);
  await expect.poll(contents).toEqual(expected);
  // Listeners run during `dispatchEvent`, so this was settled before `paste` returned, however
  // long the card took.
  expect(event.defaultPrevented).toBe(isTaken);
});

test('a picture that is pasted into a text field becomes a card, but not while the user searches', async () => {
  const photo = await paint('Sea.png', 10);
  const { rerender } = await render(<Board isSearchFocused />);
  const field = page.getByRole('textbox', { name: 'Draft' }).element();
  // The text only repeats the name of the file, so it does not count as words, and without the
  // search the picture would be taken.
  expect(paste(carry({ 'text/plain': 'Sea.png' }, [photo]), field).defaultPrevented).toBe(false);
  await rerender(<Board />);
  paste(carry({ 'text/plain': 'Sea.png' }, [photo]), field);
  // One card after two pastes also proves that the paste during the search added none.
  await expect.poll(() => contents().length).toBe(1);
});

test('a pasted text that storage has no room for goes into the draft', async () => {
  vi.spyOn(console, 'error').mockReturnValue();
  await render(<Board />);
  fillStorage();
  // The paste happens beside the field, so the browser would not insert the text there itself.
  paste(carry({ 'text/plain': 'Tea' }));
  await expect.element(page.getByRole('textbox', { name: 'Draft' })).toHaveValue('Tea');
  expect(sounds()).toEqual([]);
});

test('the board shows that it would take a dragged link, until that leaves the page or is dropped', async () => {
  await render(<Board />);
  // `query` gives null for a missing element, where `element` would throw.
  const isOffered = () => page.getByText('Release to save').query() !== null;
  const link = carry({ 'text/uri-list': PAGE });
  drag('dragenter', link);
  // A browser allows a drop only where `dragover` was cancelled.
  expect(drag('dragover', link).defaultPrevented).toBe(true);
  await expect.poll(isOffered).toBe(true);
  // Text fields take dropped texts themselves.
  drag('dragover', link, page.getByRole('textbox', { name: 'Draft' }).element());
  await expect.poll(isOffered).toBe(false);
  drag('dragover', link);
  await expect.poll(isOffered).toBe(true);
  // The event names no element that the pointer moved on to, which is how browsers report that it
  // has left the page.
  drag('dragleave', link);
  await expect.poll(isOffered).toBe(false);

  // A drag that starts within the page is not meant for the board, so its drop adds nothing. That
  // drop also ends this state: the next one, without a `dragstart`, counts as coming from outside.
  drag('dragstart', link);
  drag('dragover', link);
  drag('drop', link);
  // Gives a card that was added by mistake a moment to appear, since an empty board looks the same
  // before and after.
  await new Promise((resolve) => setTimeout(resolve));
  expect(contents()).toEqual([]);
  drag('drop', link);
  await expect.poll(contents).toEqual([PAGE]);
  expect(isOffered()).toBe(false);
});

test('a picture is copied as PNG or, if the page cannot read it, as its address', async () => {
  // The real clipboard may ask for permission or need the focus, so both ways of writing are
  // replaced.
  const write = vi.spyOn(navigator.clipboard, 'write').mockResolvedValue();
  const writeText = vi.spyOn(navigator.clipboard, 'writeText').mockResolvedValue();
  await render(<Board />);
  paste(carry({}, [await paint('Sea.jpg', 900, 'image/jpeg')]));
  await expect.poll(kinds).toEqual(['data:image/webp']);
  await image('Sea.jpg').click();
  await expect.element(page.getByRole('status')).toHaveTextContent('copied');
  // `write` takes a list of items. `getType` waits for the promise that the item was created with,
  // so the picture has really been drawn by then.
  const [item] = write.mock.calls[0]?.[0] ?? [];
  expect((await item?.getType('image/png'))?.type).toBe('image/png');

  // Most sites do not let other pages read their pictures.
  write.mockImplementation(async ([item]) => void (await item?.getType('image/png')));
  // No picture can be loaded from this address, so the promise within the item fails, and the
  // mocked `write` fails with it, as a real one would.
  paste(carry({ 'text/plain': 'http://localhost:1/sea.png' }));
  await image('sea.png').click();
  await expect.poll(() => writeText.mock.calls).toEqual([['http://localhost:1/sea.png']]);
});

const quota = (isExceeded: boolean) => async () => ({
  isExceeded,
  currentUsage: 0,
  remaining: 0,
  error: null,
});
/**
 * A card in the account holds the path of its picture, and one on the device the whole picture as
 * a data URL.
 */
const sent = { content: 'me/a.webp', sourceUrl: 'me/a.webp', isUpload: true };
const kept = { content: expect.stringMatching(/^data:/), isUpload: false };

test.each<[string, typeof checkStorageQuota, Partial<BoardItem>]>([
  ['goes to the account', quota(false), sent],
  ['stays on the device when the account is full', quota(true), kept],
  [
    'stays on the device when the account cannot be reached',
    () => Promise.reject(new Error('Not loaded')),
    kept,
  ],
])('a picture of a user who is signed in %s', async (_case, ask, expected) => {
  vi.spyOn(console, 'warn').mockReturnValue();
  vi.mocked(checkStorageQuota).mockImplementation(ask);
  vi.mocked(uploadImage).mockResolvedValue({ path: 'me/a.webp', error: null });
  await render(<Board uploadUserId="me" />);
  paste(carry({}, [await paint('Sea.png', 10)]));
  // `toEqual` with a list demands exactly one card, while `objectContaining` leaves its other
  // fields open.
  await expect.poll(readBoard).toEqual([expect.objectContaining(expected)]);
});

test('an uploaded picture is deleted from the account if storage has no room for its card', async () => {
  vi.mocked(checkStorageQuota).mockImplementation(quota(false));
  vi.mocked(uploadImage).mockResolvedValue({ path: 'me/a.webp', error: null });
  vi.mocked(deleteImage).mockResolvedValue({ data: { deleted: true }, error: null });
  await render(<Board uploadUserId="me" />);
  // The upload still succeeds, and only the writing of the card fails afterwards. Without the
  // deletion, the picture would take up room in the account with no card that shows it.
  fillStorage();
  paste(carry({}, [await paint('Sea.png', 10)]));
  await expect.poll(() => vi.mocked(deleteImage).mock.calls).toEqual([['me/a.webp']]);
});
