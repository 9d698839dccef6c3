import { pathToFileURL } from 'node:url';
import type { Application, Folders, PageSettings } from '../runtime/desktopRuntime';

type Query = Record<string, string>;

/** The settings that every window of the shell has for its page. */
export const getDesktopWindowWebPreferences = ({ allowAutoplay = false } = {}): PageSettings => ({
  allowAutoplay,
});

/** The addresses of the application's own pages: files, or a server in a development run. */
export function createShellPages(application: Application, folders: Folders) {
  const { pageServer } = application;
  const ownPlaces = [folders.pages, `${folders.application}/shell`].map((folder) =>
    normalizeAddress(`${pathToFileURL(folder).href}/`),
  );
  if (pageServer) ownPlaces.push(`${new URL(pageServer).origin}/`);

  /** Null where the pages come from files. */
  function buildRendererUrl(page: string, query: Query = {}): string | null {
    const search = formatQuery(query);
    return pageServer ? `${pageServer.replace(/\/$/, '')}/${page}${search}` : null;
  }

  return {
    buildRendererUrl,
    getPageAddress: (page: string, query: Query = {}): string =>
      buildRendererUrl(page, query) ??
      `${pathToFileURL(`${folders.pages}/${page}`).href}${formatQuery(query)}`,
    /** Only these may have the bridge: it leads to all that the user owns. */
    isOwnAddress(address: string): boolean {
      const own = URL.canParse(address) ? normalizeAddress(address) : '';
      return ownPlaces.some((place) => own.startsWith(place));
    },
  };
}

/** As browsers read it: `..` leads out of a folder, and a drive of Windows has a capital letter. */
const normalizeAddress = (address: string): string =>
  new URL(address).href.replace(/^file:\/\/\/\w:/, (drive) => drive.toUpperCase());

function formatQuery(query: Query): string {
  const text = new URLSearchParams(query).toString();
  return text && `?${text}`;
}
