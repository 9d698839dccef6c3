/*
 * Tests parts of a card in a real browser, since they depend on layout, scrolling, hovering and
 * focus. Each test renders its part and drives it with clicks, keys, scrolling or new props. Where
 * observers, timers or animations answer late, the assertions poll instead of checking once. The
 * last two tests share an item and a set of mocked callbacks.
 */
import { expect, test, vi } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { render } from 'vitest-browser-react';
import type { BoardItem } from '../../records/card/boardItem';
import { PreviewViewStateContext } from '../../references/previewContexts';
import { BoardItemDetailPage } from './BoardItemDetailPage';
import { CollapsibleCardBody } from './CollapsibleCardBody';
import { LazyImage } from './LazyImage';
import { MarqueeText } from './MarqueeText';

const toggle = (name: string) => page.getByRole('button', { name });

test('a text that is higher than 320 pixels is cut off until the focus moves into it', async () => {
  const body = (height: number) => (
    <CollapsibleCardBody enabled>
      <div style={{ height }}>
        <a href="#below" className="absolute top-80">
          Below
        </a>
      </div>
    </CollapsibleCardBody>
  );
  // The two heights lie on either side of the limit: 320 pixels still fit, 321 don't.
  const { rerender } = await render(body(320));
  await expect.element(toggle('Read more')).not.toBeInTheDocument();
  await rerender(body(321));
  await expect.element(toggle('Read more')).toHaveAttribute('aria-expanded', 'false');
  // The link lies 320 pixels down (`top-80`), in the part that is cut off, so the text has to
  // expand when the link gets the focus.
  await userEvent.tab();
  await expect.element(toggle('Show less')).toBeVisible();
});

test('a long text that is collapsed from its end scrolls back into view', async () => {
  await render(
    <div data-scroll-axis="vertical" data-testid="list" className="h-100 overflow-y-auto">
      <div className="h-50" />
      <CollapsibleCardBody enabled>
        <div className="h-400">Long</div>
      </CollapsibleCardBody>
      <div className="h-400" />
    </div>,
  );
  const list = page.getByTestId('list').element();
  await toggle('Read more').click();
  // The text is 1600 pixels high and starts after a spacer of 200, so this position is near its
  // end, at 1800.
  list.scrollTop = 1500;
  await toggle('Show less').click();
  // The start of the text is at the top of the list again, right after the spacer of 200 pixels.
  // The spacer below keeps the list long enough to scroll there once the text is short.
  expect(list.scrollTop).toBe(200);
});

test('a title that is too long for its line moves while its link is hovered', async () => {
  // Gives the paragraph exactly the width of its text, so that nothing in it is hidden.
  const width = (text: string) => ({ width: measure(text) });
  await render(
    <>
      <a href="#a" className="flex w-40 gap-10">
        Link{' '}
        <span className="w-20 shrink-0">
          <MarqueeText>A title that is far too long</MarqueeText>
        </span>
      </a>
      <p style={width('Fits')}>
        <MarqueeText>Fits</MarqueeText>
      </p>
    </>,
  );
  const [long, short] = document.querySelectorAll<HTMLElement>('.overflow-scroll-title');
  // The pointer is on the link's own text and not on the title, since `MarqueeText` listens on the
  // closest link around it.
  await page.getByText('Link').hover();
  await expect.poll(() => long?.querySelector('span')?.getAnimations()).toHaveLength(1);
  await page.getByText('Fits').hover();
  await expect.poll(() => long?.querySelector('span')?.getAnimations()).toHaveLength(0);
  // With at most one hidden pixel, `scroll` returns before it marks the box.
  expect(short?.dataset.scrolling).toBeUndefined();
});

/**
 * Puts the text into the page for a moment, since it has a width only once it is laid out with the
 * page's font.
 */
function measure(text: string): number {
  const probe = document.body.appendChild(document.createElement('span'));
  probe.textContent = text;
  const { width } = probe.getBoundingClientRect();
  probe.remove();
  return width;
}

test('a picture loads at once or, with `unloadOnExit`, only while it is near the window', async () => {
  // All three pictures have the same address and so the same key, yet each decides for itself
  // whether it is mounted.
  const dot = 'data:image/gif;base64,R0lGODlhAQABAIAAAAAAAP///yH5BAEAAAAALAAAAAABAAEAAAIBRAA7';
  await render(
    <div data-testid="list" className="h-100 overflow-y-auto">
      <LazyImage src={dot} alt="First" unloadOnExit unloadDelayMs={50} rootMargin="0px" />
      <div className="h-1000" />
      <LazyImage src={dot} alt="Far away" />
      <LazyImage src={dot} alt="Later" unloadOnExit rootMargin="0px" />
      <div className="h-100" />
    </div>,
  );
  // Without `unloadOnExit` or a storage path, a picture isn't watched and is mounted with the
  // first render, however far down it is.
  await expect.element(page.getByAltText('Far away')).toBeInTheDocument();
  await expect.element(page.getByAltText('First')).toBeInTheDocument();
  await expect.element(page.getByAltText('Later')).not.toBeInTheDocument();
  // More than the list can scroll, so the browser stops at the end.
  page.getByTestId('list').element().scrollTop = 9999;
  await expect.element(page.getByAltText('Later')).toBeInTheDocument();
  // Goes about 50 ms after it has left the list; with the default delay it would stay for 1500 ms.
  await expect.element(page.getByAltText('First')).not.toBeInTheDocument();
});

const item: BoardItem = { id: 1, type: 'text', content: '# Trip\nPack', partition: 'Home' };
const shared = { onBack: vi.fn(), onSave: vi.fn(), onOpenPartition: vi.fn(), isEditing: false };
/**
 * 2000 pixels high, so that the page in the scroll test, which has a frame of 400, can scroll to
 * 300.
 */
const renderItem = (card: BoardItem) => <div className="h-500">{card.content}</div>;

test("the page of a card has the card's title, and explains what to do if the card is missing", async () => {
  // A known title, to prove at the end that unmounting brings it back.
  document.title = 'Before';
  const props = { ...shared, renderItem };
  const { rerender, unmount } = await render(
    <BoardItemDetailPage {...props} item={item} isLoaded />,
  );
  expect(document.title).toBe('Trip · Board · Tavrin');
  await page.getByRole('button', { name: 'Home' }).click();
  expect(shared.onOpenPartition).toHaveBeenCalledWith('Home');
  // Without an item, `isLoaded` decides between the loading note and the message that the card
  // isn't available.
  await rerender(<BoardItemDetailPage {...props} item={undefined} isLoaded={false} />);
  await expect.element(page.getByRole('status')).toHaveTextContent('Loading content…');
  await rerender(<BoardItemDetailPage {...props} item={undefined} isLoaded />);
  await expect.element(page.getByRole('heading')).toHaveTextContent('not available yet');
  await unmount();
  expect(document.title).toBe('Before');
});

test('a preview that is opened again keeps its scroll position', async () => {
  // The same object serves both renders. It alone carries the scroll position past the unmounting.
  const view = {};
  const preview = () => (
    <PreviewViewStateContext value={view}>
      <div className="flex h-100 flex-col">
        <BoardItemDetailPage {...shared} renderItem={renderItem} item={item} isLoaded />
      </div>
    </PreviewViewStateContext>
  );
  const first = await render(preview());
  const article = page.getByRole('article').element();
  article.dispatchEvent(new WheelEvent('wheel'));
  article.scrollTop = 300;
  // The position has to be stored before the first preview is unmounted, or the second would have
  // nothing to restore.
  await expect.poll(() => view).toEqual({ scrollTop: 300 });
  await first.unmount();
  await render(preview());
  await expect.poll(() => page.getByRole('article').element().scrollTop).toBe(300);
});
