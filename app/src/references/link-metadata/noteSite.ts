/*
 * Reads the title, text and picture of notes, first from the page itself where a page reader is
 * handed in, then from the app's own metadata path. The title decides everything: the same rules
 * tell whether a source's answer is good enough, whether a stored record needs another attempt and
 * whether it counts as fetched. If no source gives a title, the previous record is kept and marked
 * as not fetched.
 */
import type { LinkMetadata } from '../../records/card/linkMetadata';
import { isNoteSiteUrl } from '../../records/media/postLinks';
import { askInTurn, askPath } from './linkAttempts';
import type { LinkSource } from './linkSource';
import { isLongAgo } from './mergeMetadata';
import { fetchPage, type PageRequest, parsePage } from './parsePage';
import { createTitleRules } from './siteTitles';

const BRAND = '小红书';
const DOMAIN = 'xiaohongshu.com';

/** The time limit for all sources together. */
const PATIENCE_MS = 8000;

/**
 * The first pattern lists the site's names, the second the titles of login, verification and
 * missing pages, which must not pass for the title of a note.
 */
const { clean, isUseful } = createTitleRules(
  '小红书|xiaohongshu(?:\\.com)?|rednote(?:\\.com)?|xhslink\\.(?:com|cn)',
  /^(?:登录|安全验证|访问受限|页面不存在|内容不存在|笔记不存在)(?:\s*[-–—|].*)?$/,
);
export const isUsefulNoteTitle = isUseful;

/** Completes the metadata of a note that couldn't be read. Returns that of other sites unchanged. */
export function applyNoteFallback(
  record: LinkMetadata,
  address: string,
  now = Date.now(),
): LinkMetadata {
  if (!isNoteSiteUrl(address)) return record;
  const isFetched = isUsefulNoteTitle(record, address);
  const title = isFetched ? record.title : BRAND;
  return { ...record, title, isFetched, lastFetchAttemptAt: now };
}

export function shouldResolveNoteMetadata(
  metadata: LinkMetadata | null | undefined,
  address: string,
  now = Date.now(),
): boolean {
  // A useful title ends the matter whatever the record's age. Without one, the time since the last
  // attempt decides.
  if (!isNoteSiteUrl(address) || isUsefulNoteTitle(metadata, address)) return false;
  return isLongAgo(metadata, now);
}

export function parseNotePage(html: unknown, address: string): LinkMetadata | null {
  if (typeof html !== 'string') return null;
  const page = parsePage(html, address);
  const title = clean(page.meta('og:title') ?? page.title);
  // Null makes a login or verification page count as no answer, so that the next source can be
  // asked.
  if (!isUsefulNoteTitle({ title }, address)) return null;
  const icon = page.picture();
  const description = page.meta('og:description', 'description') ?? '';
  return { title, ...(icon && { icon }), description, domain: DOMAIN };
}

/** Null only for links to other sites and for cancelled requests. */
export async function resolveNoteMetadata(
  address: string,
  {
    fetchHtml,
    previous = {},
    now = Date.now(),
    ...request
  }: PageRequest & { previous?: LinkMetadata; now?: number } = {},
): Promise<LinkMetadata | null> {
  if (!isNoteSiteUrl(address) || request.signal?.aborted) return null;
  const end = Date.now() + PATIENCE_MS;
  // Called anew for each source, so that all share one deadline: if the first takes 5000 ms, the
  // second gets 3000.
  const inTimeLeft = () => ({ ...request, timeoutMs: end - Date.now() });
  const sources = [
    fetchHtml &&
      (async () => parseNotePage(await fetchPage(fetchHtml, address, inTimeLeft()), address)),
    () => askPath('xiaohongshu-metadata', address, inTimeLeft()),
  ];
  const found = await askInTurn(sources, address, request, (found) =>
    isUsefulNoteTitle(found, address),
  );
  if (!found) return null;
  const { title, description = '', icon, failureReason } = found;
  if (!title) {
    // `isFetched` is forced to false even if the previous title is useful, because this attempt
    // found nothing. The title itself survives.
    const failed = { ...applyNoteFallback(previous, address, now), isFetched: false };
    return { ...failed, ...(failureReason && { failureReason }) };
  }
  // A title that the user edited is kept, but the description is replaced, by an empty one if none
  // was found. The previous icon stays unless there is a new one.
  return {
    ...previous,
    title: previous.titleEdited ? previous.title : clean(title),
    description,
    ...(icon && { icon }),
    domain: DOMAIN,
    isFetched: true,
    lastFetchAttemptAt: now,
  };
}

export const notes: LinkSource = {
  knows: isNoteSiteUrl,
  isStale: shouldResolveNoteMetadata,
  fetch: resolveNoteMetadata,
};
