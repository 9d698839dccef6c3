import type { LinkMetadata } from '../../records/card/linkMetadata';
import type { PageRequest } from './parsePage';

/** Finds out the metadata of links to one site, or of one kind. */
export type LinkSource = {
  knows: (url: URL) => boolean;
  /** Whether the cached metadata has to be fetched again. */
  isStale: (metadata: LinkMetadata, address: string) => boolean;
  fetch: (address: string, request: PageRequest) => Promise<LinkMetadata | null>;
};
