/** The keys of a shortcut that works everywhere, and whose they are in words for the user. */
export type TakenKeys = { accelerator: string; message: string };

declare global {
  interface DocumentEventMap {
    /** The system gives such keys to the shell alone. A page that waits for new ones cancels this. */
    'tavrin:taken-keys': CustomEvent<TakenKeys>;
  }
}
