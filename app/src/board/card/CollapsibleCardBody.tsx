import { ChevronDownIcon } from 'lucide-react';
import {
  type ReactNode,
  type Ref,
  useContext,
  useEffect,
  useId,
  useLayoutEffect,
  useRef,
  useState,
} from 'react';
import { flushSync } from 'react-dom';
import { useTranslation } from 'react-i18next';
import { PreviewViewStateContext } from '../../references/previewContexts';

const MAX_HEIGHT = 320;

type CollapsibleCardBodyProps = {
  enabled: boolean;
  startsExpanded?: boolean;
  children: ReactNode;
  /** Draws a line that leads from the body to the thoughts below. */
  showThoughtRail?: boolean;
  /** Gets the element in which the button for the first thought is shown. */
  addButtonTargetRef?: Ref<HTMLElement>;
};

/** Shows only the beginning of a long text until the user expands it. */
export function CollapsibleCardBody({
  enabled,
  startsExpanded = false,
  children,
  showThoughtRail = false,
  addButtonTargetRef,
}: CollapsibleCardBodyProps) {
  const view = useContext(PreviewViewStateContext);
  const [isExpanded, setExpanded] = useState(view?.expanded ?? startsExpanded);
  const [isTall, setTall] = useState(false);
  const wrapper = useRef<HTMLDivElement>(null);
  const content = useRef<HTMLDivElement>(null);
  const id = useId();

  const wasTall = useRef(false);
  useLayoutEffect(() => {
    const element = content.current;
    if (!enabled || !element) return;
    const sizes = new ResizeObserver(() => {
      const isTallNow = element.scrollHeight > MAX_HEIGHT;
      // Rendered before the browser paints, so that the whole text does not show for a moment.
      if (isTallNow !== wasTall.current) flushSync(() => setTall(isTallNow));
      wasTall.current = isTallNow;
    });
    sizes.observe(element);
    return () => sizes.disconnect();
  }, [enabled]);

  useEffect(() => {
    if (view) view.expanded = isExpanded;
  }, [view, isExpanded]);

  const hasToggle = enabled && isTall;
  const isCollapsed = hasToggle && !isExpanded;
  const toggle = () => {
    const top = wrapper.current?.getBoundingClientRect().top ?? 0;
    const viewTop =
      wrapper.current?.closest('[data-scroll-axis]')?.getBoundingClientRect().top ?? 0;
    // If the text begins above the visible part of the list, the list scrolls to it. Otherwise the
    // collapsed text would be out of sight, and something else in its place.
    if (isExpanded && top < Math.max(0, viewTop)) wrapper.current?.scrollIntoView();
    setExpanded(!isExpanded);
  };

  return (
    <div ref={wrapper} className="relative">
      {/* biome-ignore lint/a11y/noStaticElementInteractions: only follows the focus. */}
      <div
        id={id}
        data-board-body-collapsed={isCollapsed || undefined}
        onFocus={() => setExpanded(true)}
        className={
          isCollapsed
            ? 'max-h-80 overflow-clip mask-[linear-gradient(#000_calc(100%-40px),transparent)]'
            : undefined
        }
      >
        <div ref={content} className="flow-root">
          {children}
        </div>
      </div>
      {hasToggle && <BodyToggle bodyId={id} isExpanded={isExpanded} onToggle={toggle} />}
      {showThoughtRail && (
        <div
          aria-hidden="true"
          className="absolute start-0 bottom-0 flex h-5 w-5 flex-col items-center"
        >
          <span className="size-1.5 shrink-0 rounded-full bg-line-strong" />
          <span className="w-px grow bg-line-strong" />
        </div>
      )}
      {addButtonTargetRef && (
        <span
          ref={addButtonTargetRef}
          className="absolute start-0 -bottom-[15px] grid h-11 w-5 place-items-center"
        />
      )}
    </div>
  );
}

type BodyToggleProps = { bodyId: string; isExpanded: boolean; onToggle: () => void };

function BodyToggle({ bodyId, isExpanded, onToggle }: BodyToggleProps) {
  const { t } = useTranslation();
  return (
    <button
      type="button"
      aria-expanded={isExpanded}
      aria-controls={bodyId}
      aria-label={t(`pasteBoard.item.${isExpanded ? 'collapseBody' : 'expandBody'}`)}
      onClick={(event) => {
        event.stopPropagation();
        onToggle();
      }}
      className="press grid h-8 w-full place-items-center rounded-control text-muted hover:bg-sunken hover:text-ink coarse:h-12"
    >
      <ChevronDownIcon className={`size-4 transition-[rotate] ${isExpanded ? 'rotate-180' : ''}`} />
    </button>
  );
}
