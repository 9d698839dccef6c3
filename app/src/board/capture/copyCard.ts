import type { BoardItem } from '../../records/card/boardItem';
import { isStoragePath } from '../../records/card/isStoragePath';
import { copyText } from '../../services/copyText';
import { importWhenOnline } from '../../services/importWhenOnline';
import { drawPicture, loadPicture } from './pictures';

/** Copies a card's text or picture to the clipboard. Throws if that fails. */
export async function copyCard(content: string, type: BoardItem['type']): Promise<void> {
  if (type !== 'image' && !/^data:image\//i.test(content)) return copyText(content);
  const canTakePictures = 'ClipboardItem' in window && Boolean(navigator.clipboard);
  try {
    if (!canTakePictures) throw new Error('This clipboard takes no pictures');
    // The clipboard gets a promise of the picture, since some browsers allow access to it only
    // right after a press.
    const item = new ClipboardItem({ 'image/png': drawForClipboard(content) });
    await navigator.clipboard.write([item]);
  } catch (error) {
    // Most sites do not let other pages read their pictures, so the address is copied instead.
    const isPastable = canTakePictures ? /^https?:/i : /^(?:https?|data):/i;
    if (!isPastable.test(content)) throw error;
    await copyText(content);
  }
}

/** The picture as PNG, since clipboards take no other format. */
async function drawForClipboard(content: string): Promise<Blob> {
  const address = isStoragePath(content) ? await askForAddress(content) : content;
  return drawPicture(await loadPicture(address), 'image/png');
}

async function askForAddress(path: string): Promise<string> {
  const { getSignedImageUrl } = await importWhenOnline(() => import('../../services/cloudImages'));
  const { signedUrl, error } = await getSignedImageUrl(path);
  if (signedUrl === null) throw error;
  return signedUrl;
}
