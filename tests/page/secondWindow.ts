import { onTestFinished } from 'vitest';

/** Another window of the same host: it shares the storage, and its writes raise real storage events here. */
export function openSecondWindow(): Window {
  const frame = document.createElement('iframe');
  document.body.append(frame);
  onTestFinished(() => frame.remove());
  return frame.contentWindow as Window;
}
