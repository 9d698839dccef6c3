/*
 * Controls laid over a card: toggles for its visibility at the top, buttons to move it in a narrow
 * window, and from the `md` width on a corner to resize it. They keep no state of their own. Each
 * action calls a callback from the props with the card's id, and its result comes back as a
 * changed `item`. The corner takes three kinds of input: a press starts a drag, a click cycles the
 * size, and the arrow keys grow or shrink the card by one step.
 */
import {
  ChevronDownIcon,
  ChevronUpIcon,
  EyeIcon,
  EyeOffIcon,
  type LucideIcon,
  MoonIcon,
} from 'lucide-react';
import type { KeyboardEvent, PointerEvent } from 'react';
import { useTranslation } from 'react-i18next';
import type { LayoutItem, ModuleId } from '../../records/layout/layoutItems';

export type LayoutCardToolsProps = {
  item: LayoutItem;
  /** Whether any card of the grid is being resized. */
  isResizing?: boolean;
  onResizeStart?: (event: PointerEvent<HTMLElement>, id: ModuleId) => void;
  onCycleSize?: (id: ModuleId) => void;
  /**
   * `columns` and `rows` are differences, not the new size. They may be negative or 0.
   */
  onGrow?: (id: ModuleId, columns: number, rows: number) => void;
  onToggleVisibility: (id: ModuleId) => void;
  onToggleZenVisibility: (id: ModuleId) => void;
  onMoveItem: (id: ModuleId, direction: 'up' | 'down') => void;
};

/** The buttons on a card while the layout is edited. */
export default function LayoutCardTools({ item, isResizing, ...on }: LayoutCardToolsProps) {
  const { t } = useTranslation();
  const { id, visible, zenVisible, colSpan, rowSpan } = item;
  // Handles just the arrow keys. Others return early and keep their default, so Tab still leaves
  // the button and Enter still clicks it, which cycles the size.
  const growByKey = (event: KeyboardEvent) => {
    const growth = GROWTH[event.key];
    if (!growth) return;
    // An arrow key would otherwise also scroll the page.
    event.preventDefault();
    // For example, ArrowLeft spreads to `onGrow(id, -1, 0)`, one column less and the same rows.
    on.onGrow?.(id, ...growth);
  };

  return (
    <>
      {!visible && (
        <div className="pointer-events-none absolute inset-0 grid place-items-center rounded-card bg-page/40">
          <span className="inline-flex items-center gap-2 rounded-full border border-line bg-raised px-4 py-2 font-medium text-muted text-note shadow-card">
            <EyeOffIcon className="size-4" />
            {t('layout.hiddenState')}
          </span>
        </div>
      )}

      <div className={`quiet start-3 top-3 ${TOOLS}`}>
        <Tool
          icon={visible ? EyeIcon : EyeOffIcon}
          title={t(visible ? 'layout.hide' : 'layout.show')}
          onClick={() => on.onToggleVisibility(id)}
        />
        {visible && (
          <Tool
            icon={MoonIcon}
            title={t(zenVisible ? 'layout.zenVisible' : 'layout.zenHidden')}
            onClick={() => on.onToggleZenVisibility(id)}
            look={zenVisible ? 'bg-accent-soft text-accent-ink' : STRUCK}
          />
        )}
      </div>
      <div className={`end-2 top-1/2 -translate-y-1/2 flex-col md:hidden ${TOOLS}`}>
        <Tool
          icon={ChevronUpIcon}
          title={t('layout.moveUp')}
          onClick={() => on.onMoveItem(id, 'up')}
        />
        <Tool
          icon={ChevronDownIcon}
          title={t('layout.moveDown')}
          onClick={() => on.onMoveItem(id, 'down')}
        />
      </div>

      {isResizing && (
        <span className="pointer-events-none absolute end-10 bottom-4 rounded-full bg-solid px-3 py-1 font-semibold text-note text-on-solid tabular-nums">
          {colSpan} × {rowSpan}
        </span>
      )}
      <button
        type="button"
        title={t('layout.resize')}
        aria-label={t('layout.resize')}
        onPointerDown={(event) => on.onResizeStart?.(event, id)}
        onClick={() => on.onCycleSize?.(id)}
        onKeyDown={growByKey}
        className="group absolute end-0 bottom-0 hidden size-11 cursor-nwse-resize place-items-center rounded-ee-card md:grid"
      >
        <span className="size-5 rounded-ee-[18px] border-faint border-e-3 border-b-3 group-hover:border-accent" />
      </button>
    </>
  );
}

/**
 * The type claims an entry for every string, but other keys give undefined, which is why
 * `growByKey` checks the result.
 */
const GROWTH: Record<string, [columns: number, rows: number]> = {
  ArrowRight: [1, 0],
  ArrowLeft: [-1, 0],
  ArrowDown: [0, 1],
  ArrowUp: [0, -1],
};

const TOOLS = 'absolute flex gap-1 rounded-full border border-line bg-raised p-1 shadow-card';
const PLAIN = 'text-muted hover:bg-sunken hover:text-ink';
/**
 * Draws a diagonal line over the icon with a pseudo-element, which is placed relative to the
 * button, so the button must stay `relative`. The ring in the colour of the background sets the
 * line off from the icon.
 */
const STRUCK = `${PLAIN} before:absolute before:h-0.5 before:w-5 before:rotate-45 before:rounded-full before:bg-current before:ring-2 before:ring-raised`;

type ToolProps = { icon: LucideIcon; title: string; onClick: () => void; look?: string };

/**
 * The icon has no text, so `title` serves as both tooltip and accessible name. A given `look`
 * replaces `PLAIN` instead of adding to it, so it must bring its own colours, as `STRUCK` does by
 * including `PLAIN`.
 */
function Tool({ icon: Icon, title, onClick, look = PLAIN }: ToolProps) {
  return (
    <button
      type="button"
      title={title}
      aria-label={title}
      onClick={onClick}
      className={`press relative grid size-8 place-items-center rounded-full coarse:size-11 ${look}`}
    >
      <Icon className="size-4" />
    </button>
  );
}
