import { type RefObject, useEffect, useEffectEvent } from 'react';
import { isTextEntryTarget } from '../../services/isTextEntryTarget';
import { type Captured, readPaste } from './capturedContent';

type PasteOptions = {
  surfaceRef: RefObject<HTMLElement | null>;
  isShut: boolean;
  onPaste: (captured: Captured) => void;
};

/** Whatever is pasted anywhere on the page, and that no field takes, goes onto the board. */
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

/** Some browsers show a paste no picture, but hand it out when they are asked. */
async function readImageFromClipboard(): Promise<File | undefined> {
  for (const item of (await navigator.clipboard?.read?.()) ?? []) {
    const type = item.types.find((type) => type.startsWith('image/'));
    if (!type) continue;
    return new File([await item.getType(type)], `pasted-image.${type.slice(6) || 'png'}`, { type });
  }
}
