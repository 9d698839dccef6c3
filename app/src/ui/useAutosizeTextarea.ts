import { type RefObject, useLayoutEffect } from 'react';
import { textHeight } from './textHeight';

const LOWEST = 32;
const HIGHEST = 200;

/** Makes a text field as high as its text, between these limits in pixels. */
export function useAutosizeTextarea(value: string, ref: RefObject<HTMLElement | null>) {
  useLayoutEffect(() => {
    const field = ref.current;
    if (!field) return;
    const height = value ? Math.min(Math.max(textHeight(field), LOWEST), HIGHEST) : LOWEST;
    field.style.height = `${height}px`;
    if (!value) field.scrollTop = 0;
  }, [value, ref]);
}
