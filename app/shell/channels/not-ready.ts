import type { Requests } from '../../src/bridge/requests';

/**
 * What a page hears where the part that would answer it is still to come. Who builds one removes its
 * lines here and gives its handlers to `registerIpcHandlers`.
 */
export const NOT_READY = {
  // Players on the board
  'board-media:progress': () => null,
} satisfies Partial<Requests>;
