import { ChevronLeftIcon, ChevronRightIcon } from 'lucide-react';
import { useTranslation } from 'react-i18next';
import { dateOnlyFromDate, formatShortDateTime, LEGACY_DATE_REGEX } from '../../utils/dateUtils';
import type { TimelineEntry } from './getTimelineEntries';
import { LifecycleIcon } from './LifecycleIcon';
import { TimelinePopover } from './TimelinePopover';

type TimelineEventCardProps = {
  position: number;
  offset?: number;
  /** The entries of one day, in the order of their times. */
  entries: readonly TimelineEntry[];
  role?: 'status' | 'region';
  label?: string;
  pinned?: boolean;
  /**
   * Shows buttons for the previous and the next day, where marks are too close together for a
   * finger. A button without an action is disabled.
   */
  navigation?: { onPrevious?: () => void; onNext?: () => void };
};

/** What happened on one day, shown at its mark on the timeline. */
export function TimelineEventCard({
  position,
  offset = 0,
  entries,
  role = 'status',
  label,
  pinned = false,
  navigation,
}: TimelineEventCardProps) {
  const { t, i18n } = useTranslation();
  const events = entries.filter((entry) => !isAnchor(entry));
  const [first] = events;
  if (!first) return null;

  const clock = (entry: TimelineEntry) =>
    isTimed(entry)
      ? entry.date.toLocaleTimeString(i18n.language, {
          hour: '2-digit',
          minute: '2-digit',
          hourCycle: 'h23',
        })
      : '';
  const showsTimes = events.length > 1 && events.some(isTimed);
  const isStart = showsTimes || events.some(({ type }) => type);
  // If the task was created or completed on this day, the date stands below the line already.
  const hasAnchor = events.length < entries.length;
  const day = dateOnlyFromDate(first.date);
  const when =
    events.length > 1
      ? !hasAnchor && formatShortDateTime(day, i18n.language)
      : hasAnchor
        ? clock(first)
        : formatShortDateTime(first.value, i18n.language);

  return (
    // biome-ignore lint/a11y/useAriaPropsSupportedByRole: both of its roles can have a name.
    <div role={role} aria-label={label}>
      <TimelinePopover position={position} offset={offset} interactive={pinned}>
        <ul className="flex flex-col gap-1">
          {events.map((entry) => (
            <li
              key={entry.id}
              className={`flex items-center gap-1.5 ${isStart ? '' : 'justify-center'}`}
            >
              <LifecycleIcon type={entry.type} />
              <span className="ph-no-capture min-w-0 truncate">{entry.label}</span>
              {showsTimes && (
                <time className="ms-auto ps-2 text-muted tabular-nums">{clock(entry)}</time>
              )}
            </li>
          ))}
        </ul>
        {navigation && (
          <div className="-mx-2 mt-1 flex justify-between border-line border-t">
            <button
              type="button"
              aria-label={t('pasteBoard.links.referencePreviousDay')}
              disabled={!navigation.onPrevious}
              onClick={navigation.onPrevious}
              className={navigationButtonClass}
            >
              <ChevronLeftIcon className="size-4" />
            </button>
            <button
              type="button"
              aria-label={t('pasteBoard.links.referenceNextDay')}
              disabled={!navigation.onNext}
              onClick={navigation.onNext}
              className={navigationButtonClass}
            >
              <ChevronRightIcon className="size-4" />
            </button>
          </div>
        )}
      </TimelinePopover>
      {when && (
        <TimelinePopover position={position} offset={offset} below>
          <time className="whitespace-nowrap tabular-nums">{when}</time>
        </TimelinePopover>
      )}
    </div>
  );
}

/**
 * Whether this is the creation or the completion of the task. Their dates always stand below the
 * line, and the card does not list them.
 */
export function isAnchor({ type }: TimelineEntry): boolean {
  return type === 'created' || type === 'completed';
}

function isTimed({ value }: TimelineEntry): boolean {
  return !LEGACY_DATE_REGEX.test(String(value));
}

const navigationButtonClass =
  'press grid size-11 place-items-center text-muted disabled:opacity-40 enabled:hover:text-ink';
