export const TOUCH_OR_NARROW = '(hover: none), (any-pointer: coarse), (max-width: 767px)';

/** Whether a hint beside the pointer would only be in the way. */
export function isTouchOrNarrowViewport(): boolean {
  return matchMedia(TOUCH_OR_NARROW).matches;
}
