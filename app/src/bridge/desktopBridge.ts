export type Result<Payload = unknown> =
  ({ success: true } & Payload) | { success: false; error: string };

/** What the desktop application does for its pages. Browser and extension have none of it. */
export type DesktopBridge = {
  openExternal: (url: string) => void;
  clipboardWriteText: (payload: { text: string }) => Promise<Result>;
};

declare global {
  interface Window {
    desktopBridge?: Partial<DesktopBridge>;
  }
}
