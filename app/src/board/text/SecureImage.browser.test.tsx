/*
 * Renders the picture component in a real browser against a spied `getSignedImageUrl`, whose
 * answer each test sets before it renders. Between them, the tests cover a slow answer, a hidden
 * page, a failure followed by another path, and a failure followed by a new connection. Visibility
 * and connection are faked at the getter of the browser's property, and a dispatched event then
 * announces the change.
 */
import { expect, test, vi } from 'vitest';
import { page } from 'vitest/browser';
import { render } from 'vitest-browser-react';
import { getSignedImageUrl } from '../../services/cloudImages';
import { SecureImage } from './SecureImage';

// With `spy: true` the module keeps its own code, and its exports can be given answers and asked
// about their calls.
vi.mock(import('../../services/cloudImages'), { spy: true });

const ADDRESS = 'data:image/svg+xml,<svg xmlns="http://www.w3.org/2000/svg" width="9" height="9"/>';
const image = page.getByRole('img', { name: 'A' });
const skeleton = () => document.querySelector('[data-image-skeleton]');

test('a picture of the account is shown once its address is known, with a placeholder only for a long wait', async () => {
  // The promise runs its executor at once, so `answer` is already the real `resolve` before the
  // component renders.
  let answer = (_answer: Awaited<ReturnType<typeof getSignedImageUrl>>) => {};
  vi.mocked(getSignedImageUrl).mockReturnValue(
    new Promise((resolve) => {
      answer = resolve;
    }),
  );
  await render(<SecureImage storagePath="user/a.png" alt="A" />);
  // Checked once, without polling, since the placeholder must still be missing right after the
  // first render.
  expect(skeleton()).toBeNull();
  await expect.poll(skeleton).not.toBeNull();
  answer({ signedUrl: ADDRESS, error: null });
  await expect.element(image).toHaveAttribute('src', ADDRESS);
  expect(skeleton()).toBeNull();
});

test('no address is requested while the page is hidden', async () => {
  const hidden = vi.spyOn(document, 'hidden', 'get').mockReturnValue(true);
  // Calls from the test before would otherwise count below.
  vi.mocked(getSignedImageUrl).mockClear().mockResolvedValue({ signedUrl: ADDRESS, error: null });
  await render(<SecureImage storagePath="user/a.png" alt="A" />);
  expect(getSignedImageUrl).not.toHaveBeenCalled();
  hidden.mockReturnValue(false);
  document.dispatchEvent(new Event('visibilitychange'));
  await expect.element(image).toBeInTheDocument();
});

test('a picture that cannot be loaded says so, and the next one is shown nevertheless', async () => {
  vi.spyOn(console, 'warn').mockReturnValue();
  vi.mocked(getSignedImageUrl).mockResolvedValue({ signedUrl: null, error: 'gone' });
  const onError = vi.fn();
  const card = await render(<SecureImage storagePath="user/a.png" alt="A" onError={onError} />);
  await expect.element(page.getByText('Image Error')).toBeVisible();
  expect(onError).toHaveBeenCalledExactlyOnceWith('gone');
  vi.mocked(getSignedImageUrl).mockResolvedValue({ signedUrl: ADDRESS, error: null });
  // The same component stays mounted, so it still holds the failure of `user/a.png` when the new
  // path arrives.
  await card.rerender(<SecureImage storagePath="user/b.png" alt="A" onError={onError} />);
  await expect.element(image).toBeInTheDocument();
});

test('a picture that could not be loaded is requested again once there is a connection', async () => {
  vi.spyOn(console, 'warn').mockReturnValue();
  const online = vi.spyOn(navigator, 'onLine', 'get').mockReturnValue(false);
  vi.mocked(getSignedImageUrl).mockResolvedValue({ signedUrl: null, error: 'offline' });
  await render(<SecureImage storagePath="user/a.png" alt="A" />);
  await expect.element(page.getByText('Image Error')).toBeVisible();
  vi.mocked(getSignedImageUrl).mockResolvedValue({ signedUrl: ADDRESS, error: null });
  // Restored before the event, so that a listener reading the property finds the connection back.
  online.mockRestore();
  window.dispatchEvent(new Event('online'));
  await expect.element(image).toBeInTheDocument();
});
