import type { LinkMetadata } from '../../records/card/linkMetadata';
import type { PageRequest } from './readPage';

/** Tells what is behind the links of some site, or of some kind. */
export type LinkSource = {
  knows: (url: URL) => boolean;
  /** Whether what is remembered has to be asked for again. */
  isStale: (metadata: LinkMetadata, address: string) => boolean;
  fetch: (address: string, request: PageRequest) => Promise<LinkMetadata | null>;
};
