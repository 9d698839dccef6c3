import type { Desktop } from '../app/shell/runtime/startDesktop';

/** What can be seen on the screen, the front one last. */
export const listShown = ({ windows }: Pick<Desktop, 'windows'>) =>
  windows()
    .filter(({ visible }) => visible)
    .sort((left, right) => Number(left.alwaysOnTop) - Number(right.alwaysOnTop));
