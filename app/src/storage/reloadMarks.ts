/** Marks, kept for this tab, that a page was already reloaded because a screen did not load. */
const key = (name: string) => `nefo-lazy-retry:${name}`;

export const hasReloadMark = (name: string) => sessionStorage.getItem(key(name)) === '1';
export const setReloadMark = (name: string) => sessionStorage.setItem(key(name), '1');
export const removeReloadMark = (name: string) => sessionStorage.removeItem(key(name));
