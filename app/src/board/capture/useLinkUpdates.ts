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

  /** Answers whether the card looks different now. One whose text has changed meanwhile is left alone. */
  const applyItemMetadata = (id: BoardItemId, found: LinkMetadata | null, content: string) => {
    let isChanged = false;
    const isStored =
      found !== null &&
      setItems((cards) => {
        const place = cards.findIndex((card) => idEquals(card.id, id));
        const card = cards[place];
        const updated = card?.content === content ? describeCard(card, found) : card;
        isChanged = updated !== card;
        return card && updated && isChanged ? cards.with(place, updated) : cards;
      });
    return isStored && isChanged;
  };

  const functions = useStableFunctions({
    async fetchItemMetadataNow(id: BoardItemId, content: string): Promise<void> {
      const link = getOutsideLink(content);
      const run = `${id}\0${content}`;
      if (!link || !navigator.onLine || underway.current.has(run)) return;
      underway.current.add(run);
      const known = getCachedLinkMetadata(link) ?? getPlaceholderLinkMetadata(link);
      applyItemMetadata(id, known, content);
      applyItemMetadata(id, await fetchLinkMetadataOnce(link), content);
      underway.current.delete(run);
    },

    async refreshItemMetadata(id: BoardItemId): Promise<void> {
      const { type, content = '' } = items.find((item) => idEquals(item.id, id)) ?? {};
      const link = getOutsideLink(content);
      const run = `refresh ${id}\0${content}`;
      if (type !== 'text' || !parseWebUrl(link) || !link || underway.current.has(run)) return;
      underway.current.add(run);
      const show = (outcome: MetadataRefreshState) =>
        setRefreshes((known) => new Map(known).set(String(id), { content, outcome }));
      show('loading');
      const seen = new Promise((resolve) => setTimeout(resolve, SHORTEST_REFRESH_MS));
      const found: LinkMetadata | null = navigator.onLine
        ? await refreshLinkMetadata(link)
        : { isFetched: false, failureReason: 'network' };
      const isChanged = applyItemMetadata(id, found, content);
      await seen;
      underway.current.delete(run);
      show(getOutcome(found, isChanged));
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

function describeCard(card: BoardItem, found: LinkMetadata): BoardItem {
  const known = card.metadata as LinkMetadata | null | undefined;
  const metadata = mergeLinkMetadataIfChanged(known, found, getCardLink(card.content) ?? '');
  if (metadata === known) return card;
  const last = new Date(card.updatedAt ?? 0).getTime() || 0;
  const updatedAt = new Date(Math.max(Date.now(), last + 1)).toISOString();
  return { ...card, metadata, updatedAt };
}
