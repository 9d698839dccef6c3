/** Page storage holds some five million characters in all, and a picture takes four for three bytes. */
const ENOUGH_BYTES = 300_000;
const MOVING_BYTES = 1_000_000;

/** As a data URL, for pictures that are kept within another record. */
export async function compressImage(file: Blob): Promise<string> {
  return readDataUrl(await compressPicture(await loadPicture(file), file));
}

/** Drawn, some would stand still, and others get blurred. */
export const compressPicture = async (picture: HTMLImageElement, file: Blob): Promise<Blob> =>
  /gif|svg/.test(file.type) && file.size <= MOVING_BYTES
    ? file
    : shrinkPicture(picture, file, 1600);

/**
 * Makes a picture small enough to live beside all else in page storage. The browser draws it: that
 * takes no library, and reads whatever this browser can show.
 */
export async function shrinkPicture(
  picture: HTMLImageElement,
  file: Blob,
  longestSide: number,
): Promise<Blob> {
  let drawn = await drawPicture(picture, 'image/webp', longestSide);
  for (let side = longestSide * 0.75; drawn.size > ENOUGH_BYTES && side > 600; side *= 0.75) {
    drawn = await drawPicture(picture, 'image/webp', side);
  }
  return drawn.size < file.size ? drawn : file;
}

/** Drawn, each takes four bytes: more of them than a phone has. */
const MOST_PIXELS = 100_000_000;

/** Fails for what this browser cannot show, whatever it is called. */
export async function loadPicture(source: Blob | string): Promise<HTMLImageElement> {
  const address = typeof source === 'string' ? source : URL.createObjectURL(source);
  const picture = new Image();
  // Without it, a picture of another site could be drawn but not read.
  picture.crossOrigin = 'anonymous';
  const loading = new Promise((resolve, reject) => {
    picture.onload = resolve;
    picture.onerror = () => reject(new Error('No picture that can be shown'));
  });
  picture.src = address;
  try {
    await loading;
    if (picture.naturalWidth * picture.naturalHeight > MOST_PIXELS) throw new PictureTooLarge();
    return picture;
  } finally {
    if (source !== address) URL.revokeObjectURL(address);
  }
}

export class PictureTooLarge extends Error {}

export async function drawPicture(
  picture: HTMLImageElement,
  type: 'image/png' | 'image/webp',
  longestSide = Infinity,
): Promise<Blob> {
  const { naturalWidth, naturalHeight } = picture;
  // Else it would be done while the page waits.
  await picture.decode();
  const scale = Math.min(1, longestSide / Math.max(naturalWidth, naturalHeight));
  const canvas = document.createElement('canvas');
  canvas.width = Math.max(1, Math.round(naturalWidth * scale));
  canvas.height = Math.max(1, Math.round(naturalHeight * scale));
  const pen = canvas.getContext('2d');
  if (!pen) throw new Error('No canvas');
  pen.imageSmoothingQuality = 'high';
  const draw = () => pen.drawImage(picture, 0, 0, canvas.width, canvas.height);
  draw();
  const drawn = await encode(canvas, type);
  if (drawn.type === type) return drawn;
  // This browser writes no WebP, and JPEG would turn what can be seen through black.
  pen.fillStyle = 'white';
  pen.fillRect(0, 0, canvas.width, canvas.height);
  draw();
  return encode(canvas, 'image/jpeg');
}

function encode(canvas: HTMLCanvasElement, type: string): Promise<Blob> {
  return new Promise((resolve, reject) => {
    const take = (blob: Blob | null) => (blob ? resolve(blob) : reject(new Error('Not encoded')));
    canvas.toBlob(take, type, 0.85);
  });
}

export function readDataUrl(blob: Blob): Promise<string> {
  return new Promise((resolve, reject) => {
    const reader = new FileReader();
    reader.onload = () => resolve(String(reader.result));
    reader.onerror = () => reject(reader.error);
    reader.readAsDataURL(blob);
  });
}
