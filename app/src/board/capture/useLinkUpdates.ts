import { useCallback, useEffect, useRef, useState } from 'react';
import { withoutCounting } from '../../hooks/useIsLatestUndo';
import { useStableFunctions } from '../../hooks/useStableFunctions';
import type { BoardItem, BoardItemId } from '../../records/card/boardItem';
import { getCardLink } from '../../records/card/linkFacts';
import type { LinkMetadata } from '../../records/card/linkMetadata';
import { parseWebUrl } from '../../records/media/mediaHosts';
import { parseReferenceUrl } from '../../records/reference/referenceLinks';
import {
  fetchLinkMetadataOnce,
  refreshLinkMetadata,
} from '../../references/link-metadata/fetchBoardLinkMetadata';
import { mergeLinkMetadataIfChanged } from '../../references/link-metadata/mergeMetadata';
import { getCachedLinkMetadata } from '../../references/link-metadata/metadataCache';
import { getFirstLinkMetadata } from '../../references/link-metadata/placeholderMetadata';
import { replaceResolvedShortLink } from '../../references/link-metadata/resolveShortVideoLink';
import { whenIdle } from '../../services/whenIdle';
import { idEquals } from '../../utils/taskIdentity';
import type { MetadataRefreshState } from '../cardProps';
import type { StoredBoardState } from '../state/useStoredBoard';
import { askWhenFree } from './askWhenFree';

type Refresh = { link: string | null; outcome: MetadataRefreshState };

/** An update is shown as running for at least this long, since anything shorter would flicker. */
const SHORTEST_REFRESH_MS = 500;

/** After too many requests, the server refuses more of them for about a minute. */
const FIRST_PAUSE_MS = 60_000;
const LONGEST_PAUSE_MS = 32 * FIRST_PAUSE_MS;

/**
 * Looks up the details of links, such as their titles: for new cards, after a change of the link,
 * and when the user asks for it.
 */
export function useLinkUpdates({
  items,
  setItems,
  isPreview = false,
}: Pick<StoredBoardState, 'items' | 'setItems'> & { isPreview?: boolean }) {
  const [refreshes, setRefreshes] = useState<ReadonlyMap<string, Refresh>>(new Map());
  const underway = useRef(new Set<string>());

  /** Changes a card, unless it has got another link meanwhile. Returns the card if it is different now. */
  const changeCard = (
    id: BoardItemId,
    content: string,
    change: (card: BoardItem) => BoardItem,
  ): BoardItem | null => {
    let changed: BoardItem | null = null;
    const isStored = withoutCounting(() =>
      setItems((cards) => {
        const place = cards.findIndex((card) => idEquals(card.id, id));
        const card = cards[place];
        const next =
          card && getCardLink(card.content) === getCardLink(content) ? change(card) : card;
        changed = next && next !== card ? next : null;
        return changed ? cards.with(place, changed) : cards;
      }),
    );
    return isStored ? changed : null;
  };

  const applyItemMetadata = (
    id: BoardItemId,
    metadata: LinkMetadata | null,
    expectedContent: string,
  ) => changeCard(id, expectedContent, (card) => describeCard(card, metadata));

  const functions = useStableFunctions({
    /** Looks up a link that is new to its card. */
    async fetchItemMetadataNow(id: BoardItemId, content: string): Promise<void> {
      const link = getOutsideLink(content);
      if (!link) return;
      changeCard(id, link, (card) => startLink(card, getFirstLinkMetadata(link)));
      await functions.fetchMetadata(id, link);
    },

    async fetchMetadata(id: BoardItemId, link: string, pauseMs = FIRST_PAUSE_MS): Promise<void> {
      const run = `${id}\0${link}`;
      if (!navigator.onLine || underway.current.has(run)) return;
      underway.current.add(run);
      try {
        const found = await askWhenFree(
          () => isInSight(id),
          () => fetchLinkMetadataOnce(link),
        );
        applyItemMetadata(id, found, link);
        if (found?.failureReason === 'rate_limit' && pauseMs <= LONGEST_PAUSE_MS) {
          setTimeout(functions.fetchRefusedMetadata, pauseMs, id, link, 2 * pauseMs);
        }
      } catch (error) {
        console.warn('Immediate metadata fetch failed:', error);
      } finally {
        underway.current.delete(run);
      }
    },

    fetchRefusedMetadata(id: BoardItemId, link: string, nextPauseMs: number): void {
      const card = items.find((item) => idEquals(item.id, id));
      if (getCardLink(card?.content ?? '') !== link || card?.metadata?.isFetched !== false) return;
      void functions.fetchMetadata(id, link, nextPauseMs);
    },

    /** Looks up, one by one, the links that had no answer yet when their page was closed. */
    async fetchUnansweredMetadata(): Promise<void> {
      for (const { id, content = '', metadata } of items) {
        if (metadata?.isFetched !== false) continue;
        await new Promise<void>(whenIdle);
        const link = getOutsideLink(content);
        // Links without a title, such as those to files, were answered too.
        const isUntitled = link && getCachedLinkMetadata(link)?.isFetched === false;
        if (link && !isUntitled) await functions.fetchMetadata(id, link);
      }
    },

    /** Looks up a link again when the user asks for it, and shows how that went. */
    async refreshItemMetadata(id: BoardItemId): Promise<void> {
      const { type, content = '' } = items.find((item) => idEquals(item.id, id)) ?? {};
      const link = getOutsideLink(content);
      const run = `refresh ${id}\0${link}`;
      if (type !== 'text' || !link || !parseWebUrl(link) || underway.current.has(run)) return;
      underway.current.add(run);
      const started: Refresh = { link, outcome: 'loading' };
      setRefreshes((known) => new Map(known).set(String(id), started));
      const seen = new Promise((resolve) => setTimeout(resolve, SHORTEST_REFRESH_MS));
      const found: LinkMetadata | null = navigator.onLine
        ? await askWhenFree(
            () => true,
            () => refreshLinkMetadata(link),
          ).catch(() => null)
        : { isFetched: false, failureReason: 'network' };
      const changed = applyItemMetadata(id, found, link);
      await seen;
      underway.current.delete(run);
      const outcome = getOutcome(found, changed !== null);
      const ended: Refresh = { link: changed ? getCardLink(changed.content) : link, outcome };
      // The card may have got another link meanwhile, and a new update, whose state has to stay.
      setRefreshes((known) =>
        known.get(String(id)) === started ? new Map(known).set(String(id), ended) : known,
      );
    },
  });

  useEffect(() => {
    if (!isPreview) void functions.fetchUnansweredMetadata();
  }, [isPreview, functions]);

  /** The state of the card's last update, if the card still has the link that was looked up. */
  const getRefreshState = useCallback(
    ({ id, content }: BoardItem): MetadataRefreshState | undefined => {
      const refresh = refreshes.get(String(id));
      return refresh && refresh.link === getCardLink(content) ? refresh.outcome : undefined;
    },
    [refreshes],
  );
  return { ...functions, getRefreshState };
}

/** The link in a card's text, unless it leads to a card or a task. */
function getOutsideLink(content: string): string | null {
  const link = getCardLink(content);
  return parseReferenceUrl(link) ? null : link;
}

/** Whether the card is visible. Cards further down the list may not even be drawn. */
function isInSight(id: BoardItemId): boolean {
  const place = document.getElementById(`board-item-${id}`)?.getBoundingClientRect();
  return place !== undefined && place.bottom > 0 && place.top < window.innerHeight;
}

function getOutcome(found: LinkMetadata | null, isChanged: boolean): MetadataRefreshState {
  const { failureReason, isFetched } = found ?? { isFetched: false };
  if (failureReason === 'not_found') return 'unavailable';
  if (failureReason) return failureReason;
  if (isFetched === false) return 'error';
  return isChanged ? 'success' : 'unchanged';
}

/** Replaces the details of the former link, but keeps a title that the user wrote. */
function startLink(card: BoardItem, start: LinkMetadata | null): BoardItem {
  const { title, titleEdited } = card.metadata ?? {};
  const metadata = titleEdited ? { ...start, title, titleEdited } : start;
  const isSame = JSON.stringify(metadata) === JSON.stringify(card.metadata ?? null);
  return isSame ? card : { ...card, metadata, updatedAt: getNextUpdate(card) };
}

function describeCard(card: BoardItem, found: LinkMetadata | null): BoardItem {
  const { shortSourceUrl, resolvedUrl } = found ?? {};
  const { content } = replaceResolvedShortLink(card, card.content, shortSourceUrl, resolvedUrl);
  const known = card.metadata as LinkMetadata | null | undefined;
  const details = mergeLinkMetadataIfChanged(known, found, getCardLink(content) ?? '');
  if (details === known && content === card.content) return card;
  // A form that is open meanwhile still has the short link, also if nothing else was found.
  const metadata = { ...details, ...(shortSourceUrl && { shortSourceUrl, resolvedUrl }) };
  return { ...card, content, metadata, updatedAt: getNextUpdate(card) };
}

/**
 * The time for a change of the card. It is always later than the last one, which may come from a
 * device whose clock is ahead.
 */
function getNextUpdate({ updatedAt }: BoardItem): string {
  const last = new Date(updatedAt ?? 0).getTime() || 0;
  return new Date(Math.max(Date.now(), last + 1)).toISOString();
}
