/*
 * Joins the cycle's settings, the check-in of sleep and mood and the ticked actions into one card.
 * Day, stage and stats are worked out anew at each render from the settings, today's date and the
 * state, so they cannot drift apart. The radar, the status bars and the suggestions receive these
 * results and report changes back through `checkIn` and `toggle`. While the settings are open they
 * take the place of all three, but the ticked actions are kept here and survive.
 */
import { RadarIcon } from 'lucide-react';
import { useEffect, useMemo, useRef, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { useToday } from '../../hooks/useToday';
import {
  getEnergyStage,
  getStageEnergySections,
  stripLegacyCycleEnergy,
} from '../../records/cycle/cycleEnergy';
import {
  getCycleDay,
  getCycleDaysLate,
  getDetailedCyclePhase,
} from '../../records/cycle/cyclePhase';
import { type CycleSettings, readCycleLengths } from '../../records/cycle/cycleSettings';
import { buildEnergyCategories } from '../../records/energy/energyCategories';
import { Card } from '../../ui/Card';
import { CardHeader } from '../../ui/CardHeader';
import { ModuleTitleToggle } from '../../ui/ModuleTitleToggle';
import type { ModuleProps } from '../../ui/moduleProps';
import { ScrollArea } from '../../ui/ScrollArea';
import { useNeuroMenus } from '../energy/useNeuroMenus';
import { SettingsToggleButton } from '../SettingsToggleButton';
import { computeEnergyStats } from './energyStats';
import { LinkedActionSuggestions } from './LinkedActionSuggestions';
import { CycleRadar } from './radar/CycleRadar';
import { StatusPanel } from './StatusPanel';
import { CycleSettingsView } from './settings/CycleSettingsView';
import { useCycleSettingsView } from './settings/useCycleSettingsView';
import { useCheckIn } from './useCheckIn';

type CycleTrackerProps = Pick<ModuleProps, 'titleControl'> & {
  cycleData: CycleSettings;
  /**
   * Takes a function of the latest settings, not a new value, so that changes made shortly after
   * each other build on one another.
   */
  setCycleData: (change: (latest: CycleSettings) => CycleSettings) => void;
};

/** Shows where in the cycle the user stands, how they are, and what small things may help. */
export default function CycleTracker({ cycleData, setCycleData, titleControl }: CycleTrackerProps) {
  const { t } = useTranslation();
  const module = useRef<HTMLDivElement>(null);
  const actions = useRef<HTMLDivElement>(null);
  const settingsView = useCycleSettingsView(module);
  const checkIn = useCheckIn();
  // Ids of the ticked actions. They live in this component's state and are gone once it unmounts.
  const [chosen, setChosen] = useState<ReadonlySet<string>>(new Set());

  const [menus] = useNeuroMenus(t);
  const sections = useMemo(() => buildEnergyCategories(menus, t), [menus, t]);
  // One lookup from id to action across all sections. If two sections hold the same id, the later
  // one wins.
  const effects = useMemo(
    () => Object.fromEntries(sections.flatMap(({ items }) => items.map((item) => [item.id, item]))),
    [sections],
  );

  // The order matters: the lengths from `readCycleLengths` have to override the stored ones. The
  // settings view gets the plain `cycleData` instead, as it edits what is stored.
  const settings = { ...cycleData, ...readCycleLengths(cycleData) };
  // The start date itself is day 1, so a start on the 7th makes the 18th day 12.
  const day = getCycleDay(settings.startDate, useToday());
  const stage = getEnergyStage(getDetailedCyclePhase(day, settings), settings.hasPMS);
  const { sleep, mood } = checkIn.levels;
  const stats = computeEnergyStats(sleep, mood, chosen, effects);

  useEffect(() => {
    // Being the same object is the sign that there was nothing to strip. It also ends the cycle:
    // the change below brings new `cycleData`, this effect runs once more and stops here.
    if (stripLegacyCycleEnergy(cycleData) === cycleData) return;
    // Strips again, this time from the latest settings, so that a change made in between is not
    // lost. The empty settings passed to `getStageEnergySections` make it return the default
    // sections of a stage.
    setCycleData((latest) =>
      stripLegacyCycleEnergy(latest, (stage) => getStageEnergySections({}, stage, sections)),
    );
  }, [cycleData, setCycleData, sections]);

  const toggle = (id: string) => {
    // A copy, because React skips the render when the state is still the same set.
    const next = new Set(chosen);
    // `delete` returns false when the id was not in the set, and just then it is added.
    if (!next.delete(id)) next.add(id);
    setChosen(next);
  };
  const showActions = () => {
    actions.current?.scrollIntoView({ block: 'nearest' });
    // The line above has already scrolled as little as needed, and focusing would otherwise scroll
    // in its own way. With no action shown, nothing is focused.
    actions.current?.querySelector('button')?.focus({ preventScroll: true });
  };

  const title = t(settingsView.isOpen ? 'cycleTracker.radar.settings' : 'cycleTracker.title');
  return (
    <ScrollArea
      as={Card}
      ref={module}
      aria-label={t('cycleTracker.title')}
      className="flex h-full flex-col [&>header]:grid-cols-[1fr_auto_auto]"
    >
      <CardHeader
        // Until a start date is set, the button for the settings is always visible.
        quiet={Boolean(settings.startDate)}
        title={
          titleControl ? (
            <ModuleTitleToggle
              icon={RadarIcon}
              control={titleControl}
              iconClassName="text-rose-500"
            >
              {title}
            </ModuleTitleToggle>
          ) : (
            <span className="flex min-w-0 items-center gap-2">
              <RadarIcon aria-hidden className="size-[18px] shrink-0 text-rose-500" />
              <span className="truncate">{title}</span>
            </span>
          )
        }
      >
        <SettingsToggleButton {...settingsView.toggleButton} />
      </CardHeader>
      {settingsView.isOpen ? (
        <CycleSettingsView
          id={settingsView.id}
          cycleData={cycleData}
          setCycleData={setCycleData}
          sections={sections}
          stage={stage}
        />
      ) : (
        <>
          <CycleRadar
            settings={settings}
            day={day}
            stage={stage}
            checkIn={checkIn}
            stats={stats}
            daysLate={getCycleDaysLate(day, settings)}
          />
          <StatusPanel checkIn={checkIn} stats={stats} onShowActions={showActions} />
          <LinkedActionSuggestions
            ref={actions}
            sections={sections}
            chosen={chosen}
            linked={getStageEnergySections(settings, stage, sections)}
            onToggle={toggle}
          />
        </>
      )}
    </ScrollArea>
  );
}
