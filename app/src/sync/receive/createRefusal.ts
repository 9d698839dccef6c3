/** The error for an answer that would be just as wrong next time, so that it isn't requested again at once. */
export const createRefusal = (message: string) =>
  Object.assign(new Error(message), { code: 'SYNC_REJECTED' });
