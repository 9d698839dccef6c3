import type { Clock } from '../runtime/desktopRuntime';

/** Differs also between two commands of the same millisecond. */
export const createCommandId = ({ now }: Pick<Clock, 'now'>): string =>
  `${now()}-${Math.random().toString(36).slice(2, 8)}`;
