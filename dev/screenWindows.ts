import type { Desktop } from '../app/shell/runtime/startDesktop';

/** The visible windows, from back to front. */
export const listShown = ({ windows }: Pick<Desktop, 'windows'>) =>
  windows()
    .filter(({ visible }) => visible)
    .sort((left, right) => Number(left.alwaysOnTop) - Number(right.alwaysOnTop));
