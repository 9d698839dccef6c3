/*
 * Renders the three sections from one table, with a row of buttons above them on narrow screens.
 * All three stay mounted and CSS hides the ones not chosen, so a section keeps its state while
 * another is shown, and wide screens need no separate layout code. Buttons and swipes both end in
 * goTo, which sets the index together with the direction from which the new section enters.
 */
import { BrainIcon, ClockIcon, LayoutDashboardIcon } from 'lucide-react';
import { type TouchEvent, useRef, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { InfoSection } from './sections/InfoSection';
import { MindSection, type MindSectionProps } from './sections/MindSection';
import { TimeSection } from './sections/TimeSection';

/**
 * The distance must be exceeded: a swipe of exactly 50 pixels does nothing.
 */
const SWIPE_PX = 50;

/** Shows all sections if there is room for them, and otherwise one at a time. */
export function HelpSections(props: MindSectionProps) {
  const { t } = useTranslation();
  // Index and animation class share one state, so they change in the same render. The class starts
  // empty, which lets the first section appear without moving.
  const [{ index, entering }, show] = useState({ index: 0, entering: '' });
  // Marks the top of the content. The row of buttons cannot serve for this, since it is sticky and
  // stays in view while the rest scrolls.
  const start = useRef<HTMLDivElement>(null);
  const finger = useRef<{ x: number; y: number }>(null);

  const goTo = (next: number) => {
    // A swipe past either end asks for -1 or 3, where the table has no entry, so the first and
    // last sections stay put.
    if (!SECTIONS[next] || next === index) return;
    show({ index: next, entering: next > index ? FROM_RIGHT : FROM_LEFT });
    // The new section starts at its top, however far the last one was scrolled.
    start.current?.scrollIntoView({ block: 'nearest' });
  };

  const press = ({ touches }: TouchEvent) => {
    const touch = touches[0];
    // A second finger clears the starting point, so a pinch is not taken for a swipe.
    finger.current = touch && touches.length === 1 ? { x: touch.clientX, y: touch.clientY } : null;
  };
  const lift = ({ changedTouches }: TouchEvent) => {
    // The lifted finger is no longer in touches, so its last position comes from changedTouches.
    const touch = changedTouches[0];
    if (!touch || !finger.current) return;
    const x = touch.clientX - finger.current.x;
    const y = touch.clientY - finger.current.y;
    // The sideways part must also outweigh the vertical one, or a slanted scroll would switch
    // sections. From x = 200 to 110 gives -90, whose sign is -1, so index 0 becomes 0 - (-1) = 1:
    // a swipe to the left goes forward.
    if (Math.abs(x) > SWIPE_PX && Math.abs(x) > Math.abs(y)) goTo(index - Math.sign(x));
  };

  return (
    <div onTouchStart={press} onTouchEnd={lift} className="touch-pan-y touch-pinch-zoom">
      <div ref={start} />
      <div className="sticky top-0 z-(--layer-lifted) flex gap-1 bg-page pb-4 md:hidden">
        {SECTIONS.map(({ title, icon: Icon, colors }, at) => (
          <button
            key={title}
            type="button"
            aria-pressed={at === index}
            onClick={() => goTo(at)}
            className={`press flex min-h-11 flex-1 items-center justify-center gap-2 rounded-full font-medium text-muted text-note aria-pressed:bg-(--tint) aria-pressed:text-(--tone) ${colors}`}
          >
            <Icon className="size-4" />
            {t(title)}
          </button>
        ))}
      </div>
      <div className="grid gap-x-4 gap-y-8 overflow-x-clip md:grid-cols-2">
        {SECTIONS.map(({ title, colors, sheet, content: Section }, at) => (
          <section
            key={title}
            aria-label={t(title)}
            className={`md:first:col-span-2 ${colors} ${at === index ? entering : 'max-md:hidden'}`}
          >
            <h3 className="mb-3 font-semibold text-(--tone) text-note max-md:sr-only">
              {t(title)}
            </h3>
            <div className={`grid divide-line rounded-card border border-line bg-surface ${sheet}`}>
              <Section {...props} />
            </div>
          </section>
        ))}
      </div>
    </div>
  );
}

/**
 * The order sets the tabs, the direction of swipes and which section spans both columns on wide
 * screens. Each colors entry defines the two variables that the button and the heading read.
 */
const SECTIONS = [
  {
    title: 'helpModal.timeDimension',
    icon: ClockIcon,
    content: TimeSection,
    colors: '[--tint:var(--accent-soft)] [--tone:var(--accent-ink)]',
    sheet: 'max-md:divide-y md:grid-cols-3 md:divide-x',
  },
  {
    title: 'helpModal.infoDimension',
    icon: LayoutDashboardIcon,
    content: InfoSection,
    colors: '[--tint:var(--success-soft)] [--tone:var(--success-ink)]',
    sheet: 'divide-y',
  },
  {
    title: 'helpModal.perceptionDimension',
    icon: BrainIcon,
    content: MindSection,
    colors: '[--tint:var(--clay-soft)] [--tone:var(--clay-ink)]',
    sheet: 'divide-y',
  },
] as const;

/**
 * The starting variants give the values from which a section moves when it changes from hidden to
 * shown. Class names stay whole in these strings, because Tailwind finds them by scanning the
 * source.
 */
const ENTERING =
  'max-md:transition-[translate,opacity] max-md:duration-(--motion-enter) max-md:starting:opacity-0';
const FROM_RIGHT = `${ENTERING} max-md:starting:translate-x-12`;
const FROM_LEFT = `${ENTERING} max-md:starting:-translate-x-12`;
