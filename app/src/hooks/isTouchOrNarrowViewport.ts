export const TOUCH_OR_NARROW = '(hover: none), (any-pointer: coarse), (max-width: 767px)';

/** Whether hints beside the pointer are left out, as they would only be in the way. */
export function isTouchOrNarrowViewport(): boolean {
  return matchMedia(TOUCH_OR_NARROW).matches;
}
