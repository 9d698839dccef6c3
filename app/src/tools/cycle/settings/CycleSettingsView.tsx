/*
 * Shows the cycle's settings as a form and stores an edit as soon as the whole form can be read.
 * The fields show the stored settings with the pending edits laid over them. `edit` adds a change
 * to these, lets `readCycleForm` check the result, and then either keeps a fault or hands the
 * edited fields to `setCycleData`. The section picker gets the same data but stores its choices by
 * itself.
 */
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { useToday } from '../../../hooks/useToday';
import type { CycleStage } from '../../../records/cycle/cycleEnergy';
import type { CycleSettings } from '../../../records/cycle/cycleSettings';
import type { EnergyCategoryEntry } from '../../../records/energy/energyCategories';
import { Switch } from '../../../ui/Switch';
import { TextField } from '../../../ui/TextField';
import { stampAfter } from '../../../utils/stampAfter';
import { type CycleForm, fillCycleForm, readCycleForm } from './cycleForm';
import { StageSectionPicker } from './StageSectionPicker';

export type CycleSettingsViewProps = {
  /** The `id` that `useCycleSettingsView` returns. */
  id: string;
  cycleData: CycleSettings;
  /**
   * Takes a function instead of a value, so that a change builds on the latest settings and not on
   * those of an older render.
   */
  setCycleData: (change: (latest: CycleSettings) => CycleSettings) => void;
  /** The blocks of all energy menus. Stored settings of the cycle call them sections. */
  sections: readonly EnergyCategoryEntry[];
  /** Today's stage. */
  stage: CycleStage;
};

/** The settings of the cycle. Each valid change is stored at once. */
export function CycleSettingsView({ id, stage, ...data }: CycleSettingsViewProps) {
  const { t } = useTranslation();
  // Holds the last edit even after it was stored, until the next edit replaces it.
  const [changed, setChanged] = useState<Partial<CycleForm>>({});
  // Null means that `changed` is already stored. Only 'invalid' shows a message, as a field that
  // was just cleared is not yet a mistake.
  const [fault, setFault] = useState<'incomplete' | 'invalid' | null>(null);
  const stored = fillCycleForm(data.cycleData);
  const form = { ...stored, ...changed };
  const today = useToday();

  // Edits pile up while there is a fault. If the period length is cleared and a switch is then
  // pressed, neither is stored; typing 7 makes the form readable and stores both.
  function edit(change: Partial<CycleForm>) {
    // Keeps only fields that are not stored yet: another window may have changed the others since.
    const unsaved = { ...(fault && changed), ...change };
    const settings = readCycleForm({ ...stored, ...unsaved }, today);
    setChanged(unsaved);
    setFault(typeof settings === 'string' ? settings : null);
    // The fields go on showing what was typed, while the stored settings stay as they were.
    if (typeof settings === 'string') return;
    // `settings` covers the whole form, including values that were only read from this render.
    // Writing those back could undo a newer start date from another window.
    const edited = Object.entries(settings).filter(([name]) => name in unsaved);
    // The stamp follows that of `latest`, not just this device's clock, which may be behind the
    // one that wrote last.
    data.setCycleData((latest) => ({
      ...latest,
      ...Object.fromEntries(edited),
      updatedAt: stampAfter(latest.updatedAt),
    }));
  }

  return (
    <section id={id} aria-label={t('cycleTracker.radar.settings')} className="flex flex-col gap-4">
      <div className="relative">
        <TextField
          type="date"
          label={t('cycleTracker.lastPeriodStart')}
          max={today}
          value={form.startDate}
          onChange={(event) => edit({ startDate: event.target.value })}
        />
        <button
          type="button"
          onClick={() => edit({ startDate: today })}
          className="touch-target press absolute end-0 top-0 rounded-sm font-medium text-accent-ink text-note"
        >
          {t('cycleTracker.today')}
        </button>
      </div>
      <div className="flex items-end gap-3 *:min-w-0 *:flex-1">
        {!form.irregular && (
          <TextField
            type="number"
            label={t('cycleTracker.cycleLength')}
            min={15}
            max={120}
            value={form.cycleLength}
            onChange={(event) => edit({ cycleLength: event.target.value })}
          />
        )}
        <TextField
          type="number"
          label={t('cycleTracker.periodLength')}
          min={1}
          max={20}
          value={form.periodLength}
          onChange={(event) => edit({ periodLength: event.target.value })}
        />
      </div>
      <div>
        <Switch checked={form.irregular} onChange={(irregular) => edit({ irregular })}>
          {t('cycleTracker.radar.uncertainSetting')}
        </Switch>
        <Switch checked={form.hasPMS} onChange={(hasPMS) => edit({ hasPMS })}>
          {t('cycleTracker.radar.pmsMode')}
        </Switch>
        <Switch
          checked={form.showInCalendar}
          onChange={(showInCalendar) => edit({ showInCalendar })}
        >
          {t('cycleTracker.showInCalendar')}
        </Switch>
      </div>
      {fault === 'invalid' && (
        <p role="alert" className="text-danger-ink text-note">
          {t('cycleTracker.radar.invalidSettings')}
        </p>
      )}
      <StageSectionPicker initialStage={stage} {...data} />
      <p className="text-hint text-muted">{t('cycleTracker.radar.suggestionNote')}</p>
    </section>
  );
}
