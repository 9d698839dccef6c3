import { useCallback, useRef, useState } from 'react';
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
import { getPlaceholderLinkMetadata } from '../../references/link-metadata/placeholderMetadata';
import { idEquals } from '../../utils/taskIdentity';
import type { MetadataRefreshState } from '../boardProps';
import type { StoredBoardState } from '../state/useStoredBoard';

type Refresh = { content: string; outcome: MetadataRefreshState };

/** An update that is over sooner would look like a flicker. */
const SHORTEST_REFRESH_MS = 500;

/** Tells cards what is behind their links: when they come, when their link changes, and on demand. */
export function useLinkUpdates({ items, setItems }: Pick<StoredBoardState, 'items' | 'setItems'>) {
  const [refreshes, setRefreshes] = useState<ReadonlyMap<string, Refresh>>(new Map());
  const underway = useRef(new Set<string>());

  /** Answers the card if it looks different now. One whose text has changed meanwhile is left alone. */
  const changeCard = (
    id: BoardItemId,
    content: string,
    change: (card: BoardItem) => BoardItem,
  ): BoardItem | null => {
    let changed: BoardItem | null = null;
    const isStored = setItems((cards) => {
      const place = cards.findIndex((card) => idEquals(card.id, id));
      const card = cards[place];
      const next = card?.content === content ? change(card) : card;
      changed = next && next !== card ? next : null;
      return changed ? cards.with(place, changed) : cards;
    });
    return isStored ? changed : null;
  };

  const functions = useStableFunctions({
    /** For a link that is new to its card. */
    async fetchItemMetadataNow(id: BoardItemId, content: string): Promise<void> {
      const link = getOutsideLink(content);
      const run = `${id}\0${content}`;
      if (!link || underway.current.has(run)) return;
      const start = getCachedLinkMetadata(link) ?? getPlaceholderLinkMetadata(link);
      changeCard(id, content, (card) => startLink(card, start));
      if (!navigator.onLine) return;
      underway.current.add(run);
      const found = await fetchLinkMetadataOnce(link);
      changeCard(id, content, (card) => describeCard(card, found));
      underway.current.delete(run);
    },

    /** For the user who wants to know it anew. */
    async refreshItemMetadata(id: BoardItemId): Promise<void> {
      const { type, content = '' } = items.find((item) => idEquals(item.id, id)) ?? {};
      const link = getOutsideLink(content);
      const run = `refresh ${id}\0${content}`;
      if (type !== 'text' || !link || !parseWebUrl(link) || underway.current.has(run)) return;
      const show = (content: string, outcome: MetadataRefreshState) =>
        setRefreshes((known) => new Map(known).set(String(id), { content, outcome }));
      underway.current.add(run);
      show(content, 'loading');
      const seen = new Promise((resolve) => setTimeout(resolve, SHORTEST_REFRESH_MS));
      const found: LinkMetadata | null = navigator.onLine
        ? await refreshLinkMetadata(link)
        : { isFetched: false, failureReason: 'network' };
      const changed = changeCard(id, content, (card) => describeCard(card, found));
      await seen;
      underway.current.delete(run);
      show(changed?.content ?? content, getOutcome(found, changed !== null));
    },
  });

  /** Of an update that was about another text, nothing is said. */
  const getRefreshState = useCallback(
    ({ id, content }: BoardItem): MetadataRefreshState | undefined => {
      const refresh = refreshes.get(String(id));
      return refresh?.content === content ? refresh.outcome : undefined;
    },
    [refreshes],
  );
  return { ...functions, getRefreshState };
}

/** Cards and tasks are nothing outside. */
function getOutsideLink(content: string): string | null {
  const link = getCardLink(content);
  return parseReferenceUrl(link) ? null : link;
}

function getOutcome(found: LinkMetadata | null, isChanged: boolean): MetadataRefreshState {
  const { failureReason, isFetched } = found ?? { isFetched: false };
  if (failureReason === 'not_found') return 'unavailable';
  if (failureReason) return failureReason;
  if (isFetched === false) return 'error';
  return isChanged ? 'success' : 'unchanged';
}

/** What is known so far belongs to the link that the card had before. */
function startLink(card: BoardItem, start: LinkMetadata | null): BoardItem {
  const { title, titleEdited } = card.metadata ?? {};
  const metadata = titleEdited ? { ...start, title, titleEdited } : start;
  const isSame = JSON.stringify(metadata) === JSON.stringify(card.metadata ?? null);
  return isSame ? card : { ...card, metadata, updatedAt: getNextUpdate(card) };
}

function describeCard(card: BoardItem, found: LinkMetadata | null): BoardItem {
  const { shortSourceUrl = '', resolvedUrl = '' } = found ?? {};
  const content = card.content.replace(shortSourceUrl, () => resolvedUrl);
  const known = card.metadata as LinkMetadata | null | undefined;
  const metadata = mergeLinkMetadataIfChanged(known, found, getCardLink(content) ?? '');
  return metadata === known && content === card.content
    ? card
    : { ...card, content, metadata, updatedAt: getNextUpdate(card) };
}

/** Another device's clock may be ahead. */
function getNextUpdate({ updatedAt }: BoardItem): string {
  const last = new Date(updatedAt ?? 0).getTime() || 0;
  return new Date(Math.max(Date.now(), last + 1)).toISOString();
}
