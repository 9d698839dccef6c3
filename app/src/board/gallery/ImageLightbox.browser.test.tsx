/*
 * Tests the lightbox inside a small host that plays the part of the board: it holds the active
 * picture, moves it with `findNextImage` and records keys that escape the dialog. The pictures are
 * inline SVGs, so nothing is loaded from the network. Each test opens the lightbox through the
 * host's button, which also gives the focus a place to return to.
 */
import { useState } from 'react';
import { expect, test, vi } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { render } from 'vitest-browser-react';
import type { ImageItem } from '../cardProps';
import { collectGalleryImages, findNextImage } from './galleryImages';
import { ImageLightbox } from './ImageLightbox';

/** A picture in one colour, to tell it from the others. */
const draw = (colour: string, height = 200) =>
  `data:image/svg+xml,<svg xmlns="http://www.w3.org/2000/svg" width="400" height="${height}"><rect width="400" height="${height}" fill="${colour}"/></svg>`;

/**
 * Two cards give three pictures, in the order first, thought, last, since the image in a thought
 * follows the picture of its card. The second card is archived and is still included.
 */
const IMAGES = collectGalleryImages([
  {
    id: 1,
    type: 'image',
    content: draw('red'),
    filename: 'first',
    thoughts: [{ id: 'a', content: '', images: [{ src: draw('green'), name: 'thought' }] }],
  },
  { id: '2', type: 'image', content: draw('blue'), filename: 'last', archivedAt: '2026-01-01' },
]);

const press = vi.fn();

/**
 * When `findNextImage` finds nothing, the host keeps the active picture, so a failed step doesn't
 * close the lightbox.
 */
function Host({ images = IMAGES, start }: { images?: ImageItem[]; start: ImageItem }) {
  const [active, setActive] = useState<ImageItem | null>(null);
  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: stands for the board with its own keys.
    <div onKeyDown={press}>
      <button type="button" onClick={() => setActive(start)}>
        Open
      </button>
      <ImageLightbox
        activeItem={active}
        imageItems={images}
        onClose={() => setActive(null)}
        onNavigate={(direction) => setActive(findNextImage(images, active, direction) ?? active)}
      />
    </div>
  );
}

const opener = page.getByRole('button', { name: 'Open' });
const image = page.getByRole('img');
const name = () => image.element().getAttribute('alt');

test('the arrows lead through all pictures and round again, and Escape gives the focus back', async () => {
  // The start item has an `id` but no filename. That the name still reads "first" shows that the
  // lightbox looks up the current item in the list.
  await render(<Host start={{ type: 'image', content: '', id: 1 }} />);
  await opener.click();
  expect(name()).toBe('first');
  const names = [];
  // From "first", one step left wraps round to "last" and the next reaches "thought". Three steps
  // right then pass "last", wrap to "first" and end on "thought".
  for (const key of ['Left', 'Left', 'Right', 'Right', 'Right']) {
    await userEvent.keyboard(`{Arrow${key}}`);
    names.push(name());
  }
  expect(names).toEqual(['last', 'thought', 'last', 'first', 'thought']);
  await page.getByRole('button', { name: 'Next image' }).click();
  expect(name()).toBe('last');

  await userEvent.keyboard('{Escape}');
  await expect.element(image).not.toBeInTheDocument();
  await expect.element(opener).toHaveFocus();
  // `DarkView` stops each key, so neither the arrows nor Escape may arrive at the host.
  expect(press).not.toHaveBeenCalled();
});

test('a picture is shown whole, and only a press at the edge of the window closes it', async () => {
  const content = draw('red', 4000);
  await render(<Host start={{ type: 'image', content, filename: 'of a text' }} />);
  await opener.click();
  const view = page.getByRole('dialog');
  // The picture is 4000 pixels high, but its frame takes 80% of the window's height, so it must
  // shrink to exactly that.
  await expect.poll(() => image.element().clientHeight).toBe(Math.round(0.8 * window.innerHeight));
  // The dialog has a padding of 16 pixels. At 30 from the top the press lands on the content
  // inside it and closes nothing, while the later press at 8 hits the dialog itself.
  await view.click({ position: { x: 200, y: 30 } });
  // This picture has no id, so it isn't found among the others, and the arrows lead nowhere.
  await userEvent.keyboard('{ArrowRight}');
  expect(name()).toBe('of a text');
  await view.click({ position: { x: 200, y: 8 } });
  await expect.element(image).not.toBeInTheDocument();
});

test('a single picture offers no others', async () => {
  const [only] = IMAGES;
  await render(<Host images={IMAGES.slice(0, 1)} start={only as ImageItem} />);
  await opener.click();
  for (const way of ['Previous', 'Next']) {
    await expect.element(page.getByRole('button', { name: `${way} image` })).toBeDisabled();
  }
  // The key handler doesn't depend on the disabled buttons, so the arrow key is tried separately
  // and must leave the picture as it is.
  await userEvent.keyboard('{ArrowRight}');
  expect(name()).toBe('first');
});
