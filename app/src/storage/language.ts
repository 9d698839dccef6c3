/** The one stored value that is plain text instead of JSON: the site's pages and the shell read it too. */
const LANGUAGE_KEY = 'nefo-language';

export function readLanguage(): string | null {
  try {
    return localStorage.getItem(LANGUAGE_KEY);
  } catch {
    return null;
  }
}
