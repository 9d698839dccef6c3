/**
 * Opens a link with the program that the user has for it, unless its scheme is forbidden. Answers
 * whether it was opened.
 */
export function openExternalSafely(url: string, openExternal: (url: string) => void): boolean {
  if (!URL.canParse(url)) {
    console.warn('[IPC] Blocked open-external for invalid URL:', url);
    return false;
  }
  const scheme = new URL(url).protocol.slice(0, -1);
  if (!EXTERNAL_SCHEMES.includes(scheme)) {
    console.warn('[IPC] Blocked open-external for disallowed scheme:', scheme);
    return false;
  }
  openExternal(url);
  return true;
}

const EXTERNAL_SCHEMES = ['http', 'https', 'notion', 'obsidian', 'x-callback-url', 'vscode'];
