import type { Requests } from '../../src/bridge/requests';

const notReady = () => ({ success: false, error: 'not_ready' }) as const;

/**
 * What a page hears where the part that would answer it is still to come. Who builds one removes its
 * lines here and gives its handlers to `registerIpcHandlers`.
 */
export const NOT_READY = {
  // Players on the board
  'board-media:progress': () => null,

  // Other programs
  'mcp:get-state': notReady,
  'tavrin-mcp:test': () => ({ success: false, code: 'not_ready' }),
} satisfies Partial<Requests>;
