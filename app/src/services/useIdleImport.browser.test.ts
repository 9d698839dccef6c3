/*
 * Lets an import fail twice and checks that the hook keeps trying until the part arrives.
 */
import { expect, onTestFinished, test, vi } from 'vitest';
import { renderHook } from 'vitest-browser-react';
import { useIdleImport } from './useIdleImport';

test('a part that did not arrive is loaded again after a pause, or once the network is back', async () => {
  const warn = vi.spyOn(console, 'warn').mockReturnValue();
  onTestFinished(() => warn.mockRestore());
  const importer = vi.fn(async () => ({ name: 'sync' })).mockRejectedValueOnce(new Error('lost'));
  importer.mockRejectedValueOnce(new Error('lost'));
  const { result } = await renderHook(() => useIdleImport(importer, true));
  await expect.poll(() => warn.mock.calls.length).toBe(1);
  // Ends the first pause of 2000 ms early.
  window.dispatchEvent(new Event('online'));
  await expect.poll(() => warn.mock.calls.length).toBe(2);
  expect(result.current).toBeUndefined();
  // Nothing cuts the second pause short, so the third try waits the doubled 4000 ms.
  await expect.poll(() => result.current).toEqual({ name: 'sync' });
});
