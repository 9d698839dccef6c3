/** An answer that would be as wrong the next time: nobody asks for it again at once. */
export const createRefusal = (message: string) =>
  Object.assign(new Error(message), { code: 'SYNC_REJECTED' });
