import type { ReactNode } from 'react';
import { useTranslation } from 'react-i18next';
import { useToday } from '../../hooks/useToday';
import type { BoardThought } from '../../records/card/boardItem';
import { formatShortDateTime } from '../../utils/dateUtils';

type ThoughtRowProps = {
  thought: BoardThought;
  /**
   * The thought's position, counted from 0. In the number that is shown, the card itself counts as
   * the first.
   */
  place: number;
  total: number;
  railWidth: number;
  children: ReactNode;
};

/** A thought with its number and the time when it was written. */
export function ThoughtRow({ thought, place, total, railWidth, children }: ThoughtRowProps) {
  const { t, i18n } = useTranslation();
  // Renders again at midnight, when the time alone no longer tells the day.
  useToday();
  const { createdAt = '' } = thought;
  return (
    <li data-record-id={thought.id} className="flex">
      <div className="flex shrink-0 flex-col items-center" style={{ width: railWidth }}>
        <span className="rounded-full border border-line bg-sunken px-2 py-0.5 text-hint text-muted tabular-nums">
          {place + 2}/{total}
        </span>
        {place + 2 < total && <span className="w-px grow bg-line-strong" />}
      </div>
      <div className="min-w-0 grow ps-2 pb-3">
        <time dateTime={String(createdAt)} className="block py-0.5 text-hint text-muted">
          {formatShortDateTime(createdAt, i18n.language) || t('pasteBoard.thoughts.unknownTime')}
        </time>
        {children}
      </div>
    </li>
  );
}
