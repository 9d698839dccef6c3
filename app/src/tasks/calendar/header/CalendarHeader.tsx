/*
 * Renders the header of the calendar card: the name of the month, which also switches the
 * maximised state, and the buttons that page back, return to today and page forward. It keeps no
 * place of its own. These three buttons hand `changePlace` a rule, and the resulting `place` comes
 * back as a prop that decides the title and the button labels. The view menu and the sidebar
 * button are there only while the card is maximised.
 */
import { CalendarIcon, ChevronLeftIcon, ChevronRightIcon, ListTreeIcon } from 'lucide-react';
import { memo } from 'react';
import { useTranslation } from 'react-i18next';
import { CardHeader } from '../../../ui/CardHeader';
import { ModuleHeaderButton, moduleToolClass } from '../../../ui/ModuleHeaderButton';
import { ModuleTitleToggle } from '../../../ui/ModuleTitleToggle';
import type { CalendarProps } from '../calendarProps';
import { type CalendarPlace, getTitleMonth, goToToday, turnPage } from '../view/calendarPlace';
import { ViewMenu } from './ViewMenu';

type CalendarHeaderProps = Pick<
  CalendarProps,
  'isMaximized' | 'toggleMaximize' | 'titleControl'
> & {
  place: CalendarPlace;
  /**
   * Takes a rule instead of a finished place, so a handler works from the place it is given and
   * not from the one captured at the last render. The memoised header compares its props by
   * identity, so this function and `onToggleSidebar` have to stay the same between renders for
   * that to help.
   */
  changePlace: (rule: (place: CalendarPlace) => CalendarPlace) => void;
  isSidebarOpen: boolean;
  onToggleSidebar: () => void;
};

/** Memoised, so that it does not render again while tasks change. */
export const CalendarHeader = memo(function CalendarHeader({
  isMaximized = false,
  toggleMaximize,
  titleControl,
  place,
  changePlace,
  isSidebarOpen,
  onToggleSidebar,
}: CalendarHeaderProps) {
  const { t } = useTranslation();
  const month = getTitleMonth(place);
  const year = month.getFullYear();
  // The translation may not be a list, hence `unknown` and the array check below. Months count
  // from 0: March reads `names[2]`, and without a name the title gets the number 2 + 1 = 3.
  const names: unknown = t('calendar.months', { returnObjects: true });
  const [previous, next] = PAGE_NAMES[place.view];

  return (
    <CardHeader
      quiet={false}
      title={
        <ModuleTitleToggle
          icon={CalendarIcon}
          expanded={isMaximized}
          onToggle={toggleMaximize}
          control={titleControl}
          className="@max-xs:text-note"
        >
          {t('calendar.monthOnly', {
            month: (Array.isArray(names) && names[month.getMonth()]) || month.getMonth() + 1,
          })}
          {year !== new Date().getFullYear() && (
            <span className="ms-1.5 font-medium text-hint text-muted">{year}</span>
          )}
        </ModuleTitleToggle>
      }
    >
      {isMaximized && (
        <>
          <ViewMenu place={place} changePlace={changePlace} />
          <ModuleHeaderButton
            className={TOOL}
            title={t('calendar.sidebarTitle')}
            active={isSidebarOpen}
            aria-pressed={isSidebarOpen}
            onClick={onToggleSidebar}
          >
            <ListTreeIcon />
          </ModuleHeaderButton>
        </>
      )}
      <ModuleHeaderButton
        className={TOOL}
        title={t(previous)}
        onClick={() => changePlace((place) => turnPage(place, -1))}
      >
        <ChevronLeftIcon />
      </ModuleHeaderButton>
      <ModuleHeaderButton
        className={TOOL}
        title={t('calendar.goToday')}
        onClick={() => changePlace((place) => goToToday(place))}
      >
        {t('common.today')}
      </ModuleHeaderButton>
      <ModuleHeaderButton
        className={TOOL}
        title={t(next)}
        onClick={() => changePlace((place) => turnPage(place, 1))}
      >
        <ChevronRightIcon />
      </ModuleHeaderButton>
    </CardHeader>
  );
});

/** In a narrow card, the buttons leave more room for the name of the month. */
const TOOL = `${moduleToolClass} @max-xs:min-w-6 @max-xs:px-0.5`;

/**
 * Needs a pair for each value of `place.view`, with the label for paging back first.
 */
const PAGE_NAMES = {
  month: ['calendar.previousMonth', 'calendar.nextMonth'],
  week: ['calendar.previousWeek', 'calendar.nextWeek'],
  days: ['calendar.previousRange', 'calendar.nextRange'],
} as const;
