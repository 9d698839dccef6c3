/*
 * Draws the button that folds or unfolds a thread, as wide as the rail of numbers. It keeps no
 * state: a press only calls onToggle, and the parent answers with a new isExpanded.
 */
import { useTranslation } from 'react-i18next';

type ThreadToggleProps = {
  isExpanded: boolean;
  /** How many thoughts are shown or hidden by the button. */
  count: number;
  railWidth: number;
  onToggle: () => void;
};

export function ThreadToggle({ isExpanded, count, railWidth, onToggle }: ThreadToggleProps) {
  const { t } = useTranslation();
  return (
    <button
      type="button"
      aria-expanded={isExpanded}
      aria-label={t(`pasteBoard.thoughts.${isExpanded ? 'collapse' : 'expand'}`, { count })}
      onClick={onToggle}
      style={{ width: railWidth }}
      className="touch-target relative grid h-9 place-items-center text-muted hover:text-ink"
    >
      <span className={`${STROKE} ${isExpanded ? 'rotate-45' : '-translate-y-1'}`} />
      <span className={`${STROKE} ${isExpanded ? '-rotate-45' : 'translate-y-1'}`} />
    </button>
  );
}

/**
 * Both strokes lie on the same spot, so opposite shifts or turns make the icon.
 */
const STROKE =
  'absolute h-0.5 w-3.5 rounded-full bg-current transition-[rotate,translate] duration-200 motion-reduce:transition-none';
