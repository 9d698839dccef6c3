/**
 * Pictures are made smaller until they take less than this. Page storage holds some five million
 * characters in all, and a picture needs four characters for three bytes.
 */
const ENOUGH_BYTES = 300_000;
const MOVING_BYTES = 1_000_000;

/** Makes a picture smaller and returns it as a data URL, which can be kept within another record. */
export async function compressImage(file: Blob): Promise<string> {
  return readDataUrl(await compressPicture(await loadPicture(file), file));
}

/**
 * Makes a picture smaller. Small GIF and SVG files stay as they are: drawn anew, animations would
 * stand still, and drawings get blurred.
 */
export const compressPicture = async (picture: HTMLImageElement, file: Blob): Promise<Blob> =>
  /gif|svg/.test(file.type) && file.size <= MOVING_BYTES
    ? file
    : shrinkPicture(picture, file, 1600);

/**
 * Makes a picture small enough to be kept in page storage beside all other data. The browser itself
 * draws it, which needs no library and works with every format that it can show.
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

/**
 * Larger pictures are refused: each pixel takes four bytes when it is drawn, and phones have no
 * memory for more.
 */
const MOST_PIXELS = 100_000_000;

/** Loads a picture. Throws if this browser cannot show it, whatever its name and type say. */
export async function loadPicture(source: Blob | string): Promise<HTMLImageElement> {
  const address = typeof source === 'string' ? source : URL.createObjectURL(source);
  const picture = new Image();
  // Without this, a picture of another site could be drawn but not read from the canvas.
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
  // Decodes the picture in the background. Otherwise `drawImage` would do it, and block the page.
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
  // This browser cannot write WebP. JPEG has no transparency and would turn such parts black, so
  // the picture gets a white background.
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
