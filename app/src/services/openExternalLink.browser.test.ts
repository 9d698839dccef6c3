/*
 * Passes clicks with various addresses to the function and checks which opener receives each, if
 * any. The calls of `openTab` add up over the whole test.
 */
import { expect, test, vi } from 'vitest';
import { openExternalLink } from './openExternalLink';

test('only safe addresses are opened, by the desktop application or in a new tab', () => {
  const openTab = vi.spyOn(window, 'open').mockReturnValue(null);
  const open = (url: string) => {
    const click = new MouseEvent('click', { cancelable: true });
    openExternalLink(click, url);
    expect(click.defaultPrevented).toBe(true);
  };
  open('javascript:alert(1)');
  open('file:///etc/passwd');
  expect(openTab).not.toHaveBeenCalled();
  open('https://example.org');
  // The added slash shows that the address is opened in its normalised form, not as it was given.
  expect(openTab).toHaveBeenCalledWith('https://example.org/', '_blank', 'noopener,noreferrer');

  const openExternal = vi.fn();
  vi.stubGlobal('desktopBridge', { openExternal });
  open('obsidian://open');
  expect(openExternal).toHaveBeenCalledWith('obsidian://open');
  expect(openTab).toHaveBeenCalledOnce();

  openExternal.mockImplementation(() => {
    throw new Error('The shell is gone');
  });
  open('https://example.org');
  // The second call is the fallback after the bridge has thrown.
  expect(openTab).toHaveBeenCalledTimes(2);
});
