import { pathToFileURL } from 'node:url';
import type { Application, Folders, PageSettings } from '../runtime/desktopRuntime';

type Query = Record<string, string>;

/** The settings that all windows of the shell have for their pages. */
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

  /** Null if the pages come from files. */
  function buildRendererUrl(page: string, query: Query = {}): string | null {
    const search = formatQuery(query);
    return pageServer ? `${pageServer.replace(/\/$/, '')}/${page}${search}` : null;
  }

  return {
    buildRendererUrl,
    getPageAddress: (page: string, query: Query = {}): string =>
      buildRendererUrl(page, query) ??
      `${pathToFileURL(`${folders.pages}/${page}`).href}${formatQuery(query)}`,
    /**
     * Whether a page belongs to the application. Only such pages may use the bridge, which leads to
     * all of the user's data.
     */
    isOwnAddress(address: string): boolean {
      const own = URL.canParse(address) ? normalizeAddress(address) : '';
      return ownPlaces.some((place) => own.startsWith(place));
    },
  };
}

/** Writes an address as browsers do: without `..`, and with a capital letter for a drive of Windows. */
const normalizeAddress = (address: string): string =>
  new URL(address).href.replace(/^file:\/\/\/\w:/, (drive) => drive.toUpperCase());

function formatQuery(query: Query): string {
  const text = new URLSearchParams(query).toString();
  return text && `?${text}`;
}
