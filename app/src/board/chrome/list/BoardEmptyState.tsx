/*
 * Explains why a list shows no cards and offers a way on. An active search or filter comes first
 * and gets a button that calls `showAll`, then comes the archive with a plain notice, and
 * otherwise a guide draws the kinds of content that can be added. Below the last two, a button
 * leads to the trash as long as it holds something. The state of the trash is read from storage
 * through a hook, while everything else comes from the props.
 */
import { ArchiveRestoreIcon } from 'lucide-react';
import { useTranslation } from 'react-i18next';
import { openDataTab } from '../../../services/openDataTab';
import { useDeletionState } from '../../../storage/useDeletionState';
import { Button } from '../../../ui/Button';
import { EmptyState } from '../../../ui/EmptyState';
import type { BoardState } from '../../useBoard';

/**
 * `showAll` has to clear both the search and the filter for the cards to return, since either one
 * alone keeps the "no matches" case active.
 */
type BoardEmptyStateProps = Pick<
  BoardState['listProps'],
  'searchQuery' | 'filterMode' | 'showAll'
> & { archived?: boolean };

export function BoardEmptyState({
  searchQuery,
  filterMode,
  showAll,
  archived = false,
}: BoardEmptyStateProps) {
  const { t } = useTranslation();
  const { trash } = useDeletionState();
  // Collects the active restrictions as readable text. An empty search and the filter `all` give
  // falsy entries, which `filter(Boolean)` drops, so the length of the list also tells whether
  // anything is restricted. A search for tea among images gives two parts, shown in English as
  // “tea” · Filter: Images.
  const choice = [
    searchQuery && `“${searchQuery}”`,
    filterMode !== 'all' &&
      `${t('pasteBoard.filters.contentType')}: ${t(`pasteBoard.filters.${filterMode}`)}`,
  ].filter(Boolean);
  // The order of the cases matters: a search inside the archive that finds nothing must report
  // missing matches, not an empty archive. The trash button tests `choice` again because it stands
  // outside that chain, and so it also appears below the notice of an empty archive.
  return (
    <div className="grid min-h-full place-content-center px-4 py-8 text-center text-muted">
      {choice.length ? (
        <EmptyState title={t('pasteBoard.noMatches')} hint={choice.join(' · ')}>
          <Button look="plain" onClick={showAll}>
            {t('pasteBoard.filters.reset')}
          </Button>
        </EmptyState>
      ) : archived ? (
        <div role="status">
          <EmptyState title={t('pasteBoard.item.emptyArchive')} />
        </div>
      ) : (
        <>
          <ul
            aria-label={t('pasteBoard.emptyGuide.contentTypes')}
            className="flex flex-wrap justify-center gap-x-2 gap-y-6 pb-6"
          >
            {KINDS.map(({ tilt, shift, paths, ...kind }) => {
              // An entry of `KINDS` has either `site`, used as it stands, or `label`, a
              // translation key. The `in` check lets TypeScript tell the two apart. The result is
              // also the React key, so two entries must not end up with the same name.
              const name = 'site' in kind ? kind.site : t(kind.label);
              // The drawing is hidden from assistive technology, so the name sits on the list
              // item. `tilt` turns the drawing by degrees and `shift` moves it down by pixels, or
              // up when negative, without affecting the layout of its neighbours.
              return (
                <li key={name} title={name} aria-label={name} className="flex w-9 justify-center">
                  <svg
                    viewBox="0 0 32 32"
                    aria-hidden="true"
                    style={{ rotate: `${tilt}deg`, translate: `0 ${shift}px` }}
                    className="size-10 shrink-0 fill-none stroke-current p-1 [stroke-linecap:round] [stroke-linejoin:round] [stroke-width:1.45]"
                  >
                    <path d={paths} />
                  </svg>
                </li>
              );
            })}
          </ul>
          <p className="text-balance text-body">{t('pasteBoard.emptyGuide.title')}</p>
        </>
      )}
      {/* The menu that leads there is hidden while the whole board is empty. */}
      {!choice.length && trash.length > 0 && (
        <Button
          look="plain"
          className="mt-3 justify-self-center"
          onClick={() => openDataTab('trash')}
        >
          <ArchiveRestoreIcon />
          {t('data.keys.trash')}
        </Button>
      )}
    </div>
  );
}

/**
 * The kinds of content that the board takes, as small drawings. Names of sites are the same in every
 * language.
 */
const KINDS = [
  {
    label: 'pasteBoard.emptyGuide.text',
    tilt: -9,
    shift: 7,
    paths:
      'M7.5 10.5C7.6 9 7.4 8 7.8 7.2 13 7.6 19 7.5 24.4 7c.3 1 .2 2.2.1 3.6M16 7.4c.3 5.6-.2 11.4.1 17.4M12.8 25.1c2.2-.3 4.4-.3 6.5-.1',
  },
  {
    label: 'pasteBoard.emptyGuide.image',
    tilt: 6,
    shift: -3,
    paths:
      'M6.5 7.2c6.3-.5 12.8-.5 19.1-.1.5 5.9.5 11.9 0 17.8-6.3.4-12.7.4-19 0-.5-5.9-.5-11.8-.1-17.7M6.7 21.4c2.2-2.7 3.9-4.9 5.8-6.6 2.2 1.7 3.9 4 5.8 6.2 1.3-1.3 2.4-2.3 3.6-3 1.3.7 2.4 1.8 3.6 3.1M21.4 10.6a1.9 1.9 0 1 1-.1 0',
  },
  {
    label: 'pasteBoard.emptyGuide.link',
    tilt: -6,
    shift: 9,
    paths:
      'M14.3 10.4l2.9-3c2.3-2.2 5.3-2.2 7.3-.1 2.1 2.1 2 5.1-.2 7.3l-3.1 3M17.7 21.5l-2.9 3.1c-2.2 2.2-5.3 2.2-7.3.1-2.1-2.1-2.1-5.1.1-7.3l3.2-3.1M12.6 19.5c2.2-2.5 4.4-4.7 6.8-7',
  },
  {
    site: 'YouTube',
    tilt: 8,
    shift: -1,
    paths:
      'M8.6 8.1c4.9-.5 9.9-.5 14.8 0 2.2.2 3.5 1.5 3.7 3.6.3 2.9.3 5.8 0 8.7-.2 2.1-1.5 3.4-3.7 3.6-4.9.5-9.9.5-14.8 0-2.2-.2-3.5-1.5-3.7-3.6-.3-2.9-.3-5.8 0-8.7.2-2.1 1.5-3.4 3.7-3.6M13.5 12.4c2.3 1.1 4.4 2.3 6.4 3.7-2 1.4-4.1 2.6-6.3 3.6-.2-2.4-.2-4.9-.1-7.3',
  },
  {
    site: 'B 站',
    tilt: -5,
    shift: 6,
    paths:
      'M11.2 5.4l3.1 3.9M20.9 5.3l-3.2 4M8.7 9.5c4.9-.4 9.8-.4 14.7 0 2 .2 3.2 1.4 3.3 3.3.3 2.8.2 5.6 0 8.4-.2 2-1.4 3.2-3.4 3.3-4.8.4-9.7.4-14.5 0-2-.1-3.2-1.3-3.4-3.3-.2-2.8-.2-5.6 0-8.4.2-1.9 1.3-3.1 3.3-3.3M10.9 14.3l.1 2M21 14.3l.1 2M13.3 19.5c.9 1 1.9 1 2.7 0 .9 1 1.9 1 2.8 0',
  },
  {
    site: '网易云音乐',
    tilt: 6,
    shift: -2,
    paths:
      'M20.7 6.3c-2-.8-3.9.2-3.6 2.3l1.7 8.2c.5 2.4-.8 4.3-2.8 4.3-2.2 0-3.7-1.9-3.4-4.4.4-3 2.9-5 6.1-4.9 4.1.2 6.9 3.3 6.6 7.3-.4 4.3-4.2 7.3-9 7-5.6-.4-9.7-4.8-9.3-10.4.3-4.1 2.7-7.2 6.3-8.5',
  },
  {
    site: 'X',
    tilt: -6,
    shift: 5,
    paths: 'M7.4 7.1c5.7 6.2 11.3 12.2 17.3 17.7M24.5 7.3c-5.6 5.5-11.3 11.3-17 17.5',
  },
] as const;
