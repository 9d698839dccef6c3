import type { Clock } from '../runtime/desktopRuntime';

/** An id that is unique even for two commands of the same millisecond. */
export const createCommandId = ({ now }: Pick<Clock, 'now'>): string =>
  `${now()}-${Math.random().toString(36).slice(2, 8)}`;
