/** The keys of a system-wide shortcut, and a text that says which action has it. */
export type TakenKeys = { accelerator: string; message: string };

declare global {
  interface DocumentEventMap {
    /**
     * Fired for keys that only the desktop application gets. A page that records them cancels the event.
     */
    'tavrin:taken-keys': CustomEvent<TakenKeys>;
  }
}
