import { type RefObject, useEffect, useEffectEvent } from 'react';
import { isTextEntryTarget } from '../../writing/isTextEntryTarget';
import { type Captured, readPaste } from './capturedContent';

type PasteOptions = {
  surfaceRef: RefObject<HTMLElement | null>;
  isShut: boolean;
  onPaste: (captured: Captured) => void;
};

/** Puts everything on the board that is pasted on the page and that no text field takes. */
export function usePastes({ surfaceRef, isShut, onPaste }: PasteOptions) {
  const hear = useEffectEvent((event: ClipboardEvent) => {
    const { target, clipboardData, defaultPrevented } = event;
    if (isShut || defaultPrevented || !clipboardData || surfaceRef.current?.closest('[inert]'))
      return;
    const isIntoField = [target, document.activeElement].some(isTextEntryTarget);
    const captured = readPaste(clipboardData, isIntoField);
    if (captured) {
      event.preventDefault();
      onPaste(captured);
    } else if (!isIntoField && !clipboardData.types.length) {
      readImageFromClipboard().then((file) => file && onPaste({ files: [file] }), console.debug);
    }
  });
  useEffect(() => {
    const listener = (event: ClipboardEvent) => hear(event);
    window.addEventListener('paste', listener);
    return () => window.removeEventListener('paste', listener);
  }, []);
}

/** Some browsers leave a picture out of the event, but let the page read it from the clipboard. */
async function readImageFromClipboard(): Promise<File | undefined> {
  for (const item of (await navigator.clipboard?.read?.()) ?? []) {
    const type = item.types.find((type) => type.startsWith('image/'));
    if (!type) continue;
    return new File([await item.getType(type)], `pasted-image.${type.slice(6) || 'png'}`, { type });
  }
}
