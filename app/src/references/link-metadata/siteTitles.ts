import type { LinkMetadata } from '../../records/card/linkMetadata';
import { parseUrl } from '../../records/media/mediaHosts';

/**
 * Rules for the titles of a site that adds its name to each of them. `names` matches the site's names,
 * and `obstacles` matches titles that say nothing about the page, such as a request to sign in.
 */
export function createTitleRules(names: string, obstacles: RegExp) {
  const ending = new RegExp(`\\s*[-_|｜–—]\\s*(?:${names})\\s*$`, 'i');
  const siteTitle = new RegExp(`^(?:www\\.|m\\.)?(?:${names})(?:\\s*[-_|｜–—].*)?$`, 'i');

  const clean = (title: unknown): string =>
    typeof title === 'string' ? title.trim().replace(ending, '').trim() : '';

  const isUseful = (metadata: LinkMetadata | null | undefined, address: string): boolean => {
    const title = clean(metadata?.title);
    if (!title || metadata?.titleEdited) return title !== '';
    if (siteTitle.test(title) || obstacles.test(title)) return false;
    const { hostname = '', pathname = '' } = parseUrl(address) ?? {};
    const name = pathname.split('/').filter(Boolean).at(-1) ?? '';
    return ![address, hostname, name].some((other) => toWord(other) === toWord(title));
  };
  return { clean, isUseful };
}

const toWord = (text: string) => text.replace(/\.html$|[\s_-]/gi, '').toLowerCase();
