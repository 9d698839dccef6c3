/*
 * Renders a button that names the current view and opens a popover for choosing month, week or a
 * number of days, and whether task text wraps. Only the open state is kept here; the choices live
 * in `place` and are changed by rules passed to `changePlace`. Picking month or week closes the
 * popover, while the day count and the wrapping leave it open for further adjustment.
 */
import { CheckIcon } from 'lucide-react';
import { type CSSProperties, useRef, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { ModuleHeaderButton } from '../../../ui/ModuleHeaderButton';
import { Popover } from '../../../ui/Popover';
import { Switch } from '../../../ui/Switch';
import { type CalendarPlace, showDays } from '../view/calendarPlace';
import './calendarDayRange.css';

type ViewMenuProps = {
  place: CalendarPlace;
  changePlace: (rule: (place: CalendarPlace) => CalendarPlace) => void;
};

export function ViewMenu({ place, changePlace }: ViewMenuProps) {
  const { t } = useTranslation();
  const [isOpen, setOpen] = useState(false);
  // The popover takes this element as its trigger. The ref is null during the first render, so the
  // popover is rendered only once it is set.
  const button = useRef<HTMLButtonElement>(null);
  // `dayCount` also drives the filled part of the slider. Its range of 1 to 7 is mapped to 0 to 1
  // by (dayCount - 1) / 6, so 4 days give 0.5. A different maximum needs a different divisor.
  const { view, dayCount } = place;
  // Needed in every view: while the button says month or week, the row in the popover still offers
  // the stored number of days.
  const days = t('calendar.views.days', { count: dayCount });

  return (
    <>
      <ModuleHeaderButton
        ref={button}
        aria-haspopup="dialog"
        aria-expanded={isOpen}
        className="bg-sunken"
        onClick={() => setOpen(!isOpen)}
      >
        {view === 'days' ? days : t(`calendar.views.${view}`)}
      </ModuleHeaderButton>
      {isOpen && button.current && (
        <Popover
          label={t('calendar.viewTitle')}
          trigger={button.current}
          onClose={() => setOpen(false)}
          className="w-64"
        >
          {(['month', 'week'] as const).map((choice) => (
            <button
              key={choice}
              type="button"
              aria-pressed={view === choice}
              onClick={() => {
                // Goes back to the selected day, even if the user has paged away: with 14 March
                // selected and May in `month`, `month` becomes 14 March. The spread keeps the day
                // count and the wrapping.
                changePlace((place) => ({ ...place, view: choice, month: place.selected }));
                setOpen(false);
              }}
              className="flex min-h-9 w-full items-center justify-between rounded-[10px] px-2.5 font-medium hover:bg-sunken coarse:min-h-11"
            >
              {t(`calendar.views.${choice}`)}
              <Check isShown={view === choice} />
            </button>
          ))}
          <div className="flex items-center rounded-[10px] pe-2.5 hover:bg-sunken">
            <button
              type="button"
              aria-pressed={view === 'days'}
              onClick={() => {
                // Does nothing if days are already shown. No count is passed here, unlike from the
                // slider, which hands over its own value.
                if (view !== 'days') changePlace((place) => showDays(place));
              }}
              className="min-h-9 rounded-[10px] px-2.5 font-medium tabular-nums coarse:min-h-11"
            >
              {days}
            </button>
            <input
              type="range"
              min={1}
              max={7}
              step={1}
              value={dayCount}
              aria-label={t('calendar.dayCount')}
              onChange={({ target: { valueAsNumber } }) =>
                changePlace((place) => showDays(place, valueAsNumber))
              }
              className="calendar-day-range"
              style={{ '--calendar-range-progress': (dayCount - 1) / 6 } as CSSProperties}
            />
            <Check isShown={view === 'days'} />
          </div>
          <hr className="mx-2.5 my-1.5 border-line" />
          <div className="px-2.5">
            <Switch
              checked={place.isWrapping ?? false}
              onChange={(isWrapping) => changePlace((place) => ({ ...place, isWrapping }))}
            >
              {t('calendar.wrapTaskContent')}
            </Switch>
          </div>
        </Popover>
      )}
    </>
  );
}

/** A check mark that keeps its room while it is hidden, so that nothing moves when the choice changes. */
function Check({ isShown }: { isShown: boolean }) {
  // The icon is only for the eye; the buttons tell their state through `aria-pressed`.
  return (
    <CheckIcon className={`ms-2 size-4 shrink-0 text-accent-ink ${isShown ? '' : 'invisible'}`} />
  );
}
