/*
 * Renders the hook's answer as text and changes the browser's reported connection under it.
 */
import { expect, test, vi } from 'vitest';
import { render } from 'vitest-browser-react';
import { useOnlineStatus } from './useOnlineStatus';

test('a lost connection and its return are noticed at once', async () => {
  const screen = await render(<Status />);
  await expect.element(screen.getByText('online')).toBeVisible();

  // The hook reads `navigator.onLine` again when an event arrives, so the new value must be in
  // place before the event is sent.
  const connection = vi.spyOn(navigator, 'onLine', 'get').mockReturnValue(false);
  window.dispatchEvent(new Event('offline'));
  await expect.element(screen.getByText('offline')).toBeVisible();

  connection.mockReturnValue(true);
  window.dispatchEvent(new Event('online'));
  await expect.element(screen.getByText('online')).toBeVisible();
});

function Status() {
  return <p>{useOnlineStatus() ? 'online' : 'offline'}</p>;
}
