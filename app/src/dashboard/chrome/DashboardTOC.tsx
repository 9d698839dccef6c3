/*
 * Lists the titles of the dashboard's cards in a strip at the right edge of the window and marks
 * the current one. One hook reports the pointer's movement, which makes the strip visible, and
 * another picks the current card. Keyboard focus inside shows the strip too, by styles alone and
 * without state. A press finds its card in the page by a data attribute, so the list needs no refs
 * to the cards.
 */
import { memo, useRef } from 'react';
import { useTranslation } from 'react-i18next';
import type { Layout, ModuleId } from '../../records/layout/layoutItems';
import { MODULE_TITLES } from '../modules/moduleTitles';
import { useCurrentCard } from './useCurrentCard';
import { usePointerMoving } from './usePointerMoving';

/** A list of the cards beside the grid, which scrolls to each. Hidden until the pointer moves there. */
export const DashboardTOC = memo(function DashboardTOC({ items }: { items: Layout }) {
  // Decided outside Contents, so that its hooks do not run while there is no list.
  return items.length < 2 ? null : <Contents items={items} />;
});

function Contents({ items }: { items: Layout }) {
  const { t } = useTranslation();
  const list = useRef<HTMLElement>(null);
  // When false, the attribute is left out altogether, since data-moving="false" would still match
  // the styles that show the list.
  const isMoving = usePointerMoving(list);
  const currentId = useCurrentCard(items);
  return (
    <nav
      ref={list}
      aria-label={t('nav.moduleTOC')}
      data-moving={isMoving || undefined}
      className="dashboard-toc group/toc pointer-events-none fixed top-1/2 right-0 z-(--layer-navigation) hidden w-[min(224px,calc(50vw-448px))] -translate-y-1/2 opacity-0 transition-opacity duration-(--motion-enter) has-focus-visible:pointer-events-auto has-focus-visible:opacity-100 data-moving:pointer-events-auto data-moving:opacity-100 min-[1120px]:block"
    >
      <div className="dashboard-toc-items flex max-h-[70vh] flex-col overflow-y-auto py-1 [scrollbar-width:none]">
        {items.map(({ id }) => (
          <Entry key={id} id={id} isCurrent={id === currentId} />
        ))}
      </div>
    </nav>
  );
}

/**
 * Both props are plain values, so when the current card changes, only the old and the new current
 * entry render again.
 */
const Entry = memo(function Entry({ id, isCurrent }: { id: ModuleId; isCurrent: boolean }) {
  const { t } = useTranslation();
  return (
    <button
      type="button"
      aria-current={isCurrent ? 'location' : undefined}
      onClick={() => scrollToCard(id)}
      className="dashboard-toc-item group flex h-8 shrink-0 items-center justify-end gap-2 pe-3 text-muted text-note -outline-offset-2 hover:text-ink aria-[current]:font-semibold aria-[current]:text-ink"
    >
      <span className="dashboard-toc-label truncate opacity-0 transition-opacity group-hover/toc:opacity-100 group-has-focus-visible/toc:opacity-100">
        {t(id === 'neuroMenu' ? 'neuroMenu.energyMenu' : MODULE_TITLES[id])}
      </span>
      <span
        aria-hidden="true"
        className="dashboard-toc-line h-0.5 w-4 shrink-0 origin-right scale-x-60 rounded-full bg-current opacity-60 transition-[scale,opacity] group-aria-[current]:scale-x-100 group-aria-[current]:opacity-100"
      />
    </button>
  );
});

function scrollToCard(id: ModuleId) {
  // Read at each press, so a changed system setting counts without a new render.
  const isStill = matchMedia('(prefers-reduced-motion: reduce)').matches;
  document
    .querySelector(`[data-dashboard-card="${id}"]`)
    ?.scrollIntoView({ block: 'start', behavior: isStill ? 'instant' : 'smooth' });
}
