import { onTestFinished } from 'vitest';

/** Opens a frame as a second window: its writes to page storage raise storage events here. */
export function openSecondWindow(): Window {
  const frame = document.createElement('iframe');
  document.body.append(frame);
  onTestFinished(() => frame.remove());
  return frame.contentWindow as Window;
}
