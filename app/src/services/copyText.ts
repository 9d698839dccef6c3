import type { DesktopBridge } from '../bridge/desktopBridge';

/** Copies a text to the clipboard, or throws. */
export async function copyText(text: string): Promise<void> {
  const { clipboardWriteText }: Partial<DesktopBridge> = window.desktopBridge ?? {};
  if (clipboardWriteText) {
    const answer = await clipboardWriteText({ text });
    if (!answer.success) throw new Error(answer.error || FAILED);
  } else if (navigator.clipboard) {
    await navigator.clipboard.writeText(text);
  } else {
    copySelected(text);
  }
}

const FAILED = 'Clipboard write failed';

/** Pages without encryption have no clipboard object, but can copy a selected text. */
function copySelected(text: string) {
  const focused = document.activeElement;
  const selection = document.getSelection();
  const ranges = Array.from({ length: selection?.rangeCount ?? 0 }, (_, index) =>
    selection?.getRangeAt(index),
  );
  const field = document.createElement('textarea');
  field.value = text;
  field.readOnly = true;
  field.style.cssText = 'position: fixed; inset: 0 auto auto 0; opacity: 0; pointer-events: none';
  document.body.append(field);
  field.select();
  const isCopied = document.execCommand('copy');
  field.remove();
  selection?.removeAllRanges();
  for (const range of ranges) if (range) selection?.addRange(range);
  // Comes last, since a focused field restores its own selection.
  if (focused instanceof HTMLElement) focused.focus({ preventScroll: true });
  if (!isCopied) throw new Error(FAILED);
}
