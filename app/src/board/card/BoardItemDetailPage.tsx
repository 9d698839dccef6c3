/*
 * Shows a single card as a page of its own, with navigation above it and related links below, or a
 * message while there is no card to show. When a preview provides its view state through the
 * context, the page also brings back the scroll position stored there and keeps that object up to
 * date. It writes to the object directly, so scrolling does not redraw anything.
 */
import { ArrowLeftIcon } from 'lucide-react';
import {
  type ReactNode,
  type SyntheticEvent,
  useContext,
  useEffect,
  useLayoutEffect,
  useRef,
} from 'react';
import { useTranslation } from 'react-i18next';
import type { BoardItem } from '../../records/card/boardItem';
import { getBoardItemTitle } from '../../records/card/boardItemTitle';
import { getItemPartition } from '../../records/card/itemPartition';
import { type PreviewViewState, PreviewViewStateContext } from '../../references/previewContexts';
import { RelatedLinks } from '../../tasks/related/RelatedLinks';
import { Button } from '../../ui/Button';
import { ScrollArea } from '../../ui/ScrollArea';

type BoardItemDetailPageProps = {
  item: BoardItem | null | undefined;
  /**
   * Without an item, this chooses the message: false says that the card is loading, true that it
   * is unavailable. An item is drawn only once this is true as well.
   */
  isLoaded: boolean;
  onBack: () => void;
  renderItem: (item: BoardItem, isSingleColumn: true) => ReactNode;
  onSave: (event: SyntheticEvent) => void;
  isEditing: boolean;
  onOpenPartition: (name: string) => void;
  hideNavigation?: boolean;
};

/** The page of a single card. */
export function BoardItemDetailPage({
  item,
  isLoaded,
  onBack,
  renderItem,
  onSave,
  isEditing,
  onOpenPartition,
  hideNavigation = false,
}: BoardItemDetailPageProps) {
  const { t } = useTranslation();
  const view = useContext(PreviewViewStateContext);
  const page = useRef<HTMLDivElement>(null);
  const partition = getItemPartition(item);
  const name = t('pasteBoard.permalink.detail');
  const title = `${getBoardItemTitle(item, name)} · Board · Tavrin`;

  // The cleanup runs before the effect does so again. When the title changes from A to B, the
  // title from before the page is put back first and then read again, so A is never taken for the
  // one to restore.
  useEffect(() => {
    const before = document.title;
    document.title = title;
    return () => {
      document.title = before;
    };
  }, [title]);

  // A layout effect, since its cleanup runs while the element is still in the document and its
  // scroll position can be read. It waits for isLoaded, because the loading message is no content
  // to scroll in.
  useLayoutEffect(() => {
    if (view && isLoaded && page.current) return keepScrollPosition(page.current, view);
  }, [view, isLoaded]);

  return (
    <ScrollArea
      as="article"
      ref={page}
      aria-label={name}
      className={`flex min-h-0 flex-1 flex-col ${view ? 'board-reference-detail -mx-4' : ''}`}
    >
      {!hideNavigation && (
        <nav className="sticky top-0 z-(--layer-navigation) flex items-center gap-2 bg-surface py-2">
          <Button
            look="plain"
            onClick={onBack}
            className="min-h-9 px-3.5 text-note coarse:min-h-11"
          >
            <ArrowLeftIcon />
            {t('pasteBoard.links.backBoard')}
          </Button>
          <span className="grow" />
          {partition && (
            <button
              type="button"
              title={partition}
              onClick={() => onOpenPartition(partition)}
              className="touch-target press min-w-0 truncate rounded-full bg-sunken px-3 py-1 text-muted text-note hover:text-ink"
            >
              {partition}
            </button>
          )}
          {isEditing && (
            <Button
              // Keeps the focus in the editor, which also saves when it loses the focus, so that
              // nothing is saved twice.
              onMouseDown={(event) => event.preventDefault()}
              onClick={onSave}
              className="min-h-9 px-4 text-note coarse:min-h-11"
            >
              {t('common.save')}
            </Button>
          )}
        </nav>
      )}
      {item && isLoaded ? (
        <div className="mx-auto w-full max-w-180 pb-8">
          <h2
            className={
              item.title ? 'px-5 pt-4 font-bold text-[22px] leading-snug wrap-anywhere' : 'sr-only'
            }
          >
            {item.title || name}
          </h2>
          <div className="board-detail-content">{renderItem(item, true)}</div>
          <div className="px-5">
            <RelatedLinks itemId={item.id} />
          </div>
        </div>
      ) : (
        <div role="status" className="m-auto max-w-100 p-6 text-center text-muted text-note">
          {isLoaded ? (
            <>
              <h2 className="mb-2 font-semibold text-body text-ink">
                {t('pasteBoard.permalink.unavailable')}
              </h2>
              <p>{t('pasteBoard.permalink.hint')}</p>
            </>
          ) : (
            t('pasteBoard.permalink.loading')
          )}
        </div>
      )}
    </ScrollArea>
  );
}

/**
 * Restores the scroll position of a preview and remembers each later one. Players and pictures grow
 * while they load, so the position is set again until it is reached or the user scrolls.
 */
function keepScrollPosition(page: HTMLElement, view: PreviewViewState): () => void {
  const target = view.scrollTop ?? 0;
  let isRestoring = true;
  // While restoring, the scroll events come from positions on the way, which must not replace the
  // stored one.
  const note = () => {
    if (!isRestoring) view.scrollTop = page.scrollTop;
  };
  // May run several times, as it is called on arrival, on each input of the user and on cleanup;
  // repeating it changes nothing.
  const end = () => {
    isRestoring = false;
    sizes.disconnect();
  };
  // The browser limits scrollTop to what the content allows. With a target of 900 and room for
  // 300, it reads 300 and the restoring goes on; once the content has grown enough, it reads 900
  // and ends. The tolerance of 1 allows for rounded positions.
  const restore = () => {
    page.scrollTop = target;
    if (Math.abs(page.scrollTop - target) <= 1) end();
  };
  const sizes = new ResizeObserver(restore);
  // Observing an element reports its size once at the start, which causes the first attempt. The
  // children are observed too, because the page can keep its own size while its content grows.
  for (const element of [page, ...page.children]) sizes.observe(element);

  // Input events show that the user takes over. A scroll event would not, since setting scrollTop
  // causes one too.
  const moves = ['wheel', 'touchstart', 'pointerdown', 'keydown'];
  for (const type of moves) page.addEventListener(type, end, { passive: true });
  page.addEventListener('scroll', note);
  return () => {
    // Has to come before end(). If the page closes at 300 on the way to 900, note() still does
    // nothing and 900 stays stored; the other way round, 300 would replace it.
    note();
    end();
    for (const type of moves) page.removeEventListener(type, end);
    page.removeEventListener('scroll', note);
  };
}
