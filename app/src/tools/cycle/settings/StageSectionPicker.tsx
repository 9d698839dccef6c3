/*
 * Shows a tick box for each section and links the ticked ones to the selected stage. The selection
 * is local state, but the ticks are derived from `cycleData` on each render, so a box changes only
 * after `setCycleData` has led to new settings. Linked ids that match no section get rows of their
 * own at the end, so that they can still be removed.
 */
import { type ReactNode, useState } from 'react';
import { Trans, useTranslation } from 'react-i18next';
import {
  CYCLE_STAGES,
  type CycleStage,
  getStageEnergySections,
  setStageEnergySections,
} from '../../../records/cycle/cycleEnergy';
import { getWebUrl } from '../../../services/getWebUrl';
import { Checkbox } from '../../../ui/Checkbox';
import { CollapsibleSection } from '../../../ui/CollapsibleSection';
import { SelectField } from '../../../ui/SelectField';
import { getStageLabel } from '../radar/stages';
import type { CycleSettingsViewProps } from './CycleSettingsView';

/**
 * The stage is renamed because it is only the first selection here, not a value to follow.
 */
type StageSectionPickerProps = Omit<CycleSettingsViewProps, 'id' | 'stage'> & {
  initialStage: CycleStage;
};

/** Lets the user choose which sections of the energy menus to suggest in each stage. */
export function StageSectionPicker({
  initialStage,
  cycleData,
  setCycleData,
  sections,
}: StageSectionPickerProps) {
  const { t } = useTranslation();
  // The argument counts only on the first render. If today's stage changes later, the selection
  // stays where the user left it.
  const [stage, setStage] = useState(initialStage);
  const linked = getStageEnergySections(cycleData, stage, sections);
  // With the sections `a` and `b` and the links `a` and `c`, this is `c`. Once unticked, such an
  // id is in neither list, so its row disappears and cannot be ticked again.
  const lost = linked.filter((id) => !sections.some((section) => section.id === id));

  const toggle = (id: string) =>
    setCycleData((latest) => {
      // Reads the links from `latest` rather than using `linked`, which belongs to this render.
      // Two quick toggles would otherwise start from the same list, and the second would undo the
      // first.
      const ids = getStageEnergySections(latest, stage, sections);
      const isLinked = ids.includes(id);
      // Passes the full list for the stage, not just the difference. If two sections are ticked by
      // default, unticking one hands over the other, and unticking that one too hands over an
      // empty list.
      return setStageEnergySections(
        latest,
        stage,
        isLinked ? ids.filter((other) => other !== id) : [...ids, id],
      );
    });

  return (
    <CollapsibleSection
      title={
        <span className="font-normal text-body">{t('cycleTracker.radar.actionSettings')}</span>
      }
      aria-label={t('cycleTracker.radar.actionSettings')}
      className="border-line border-t pt-2"
      contentClassName="flex flex-col gap-3 pt-1"
    >
      <SelectField
        label={t('cycleTracker.radar.linkStage')}
        value={stage}
        onChange={(event) => setStage(event.target.value as CycleStage)}
      >
        {CYCLE_STAGES.map((option) => (
          <option key={option} value={option}>
            {getStageLabel(option, t)}
          </option>
        ))}
      </SelectField>
      <p className="text-muted text-note">
        <Trans
          i18nKey="cycleTracker.radar.linkSectionsHint"
          components={{
            menuLink: (
              // biome-ignore lint/a11y/useAnchorContent: the translation fills in its text.
              <a
                href={getWebUrl('/menu?mode=menu')}
                target="_blank"
                rel="noopener noreferrer"
                className="touch-target font-medium text-accent-ink underline underline-offset-3"
              />
            ),
          }}
        />
      </p>
      <ul>
        {sections.map(({ id, title, menuTitle }) => (
          <SectionRow
            key={id}
            label={`${title} ${menuTitle}`}
            isLinked={linked.includes(id)}
            onToggle={() => toggle(id)}
          >
            {title}
            <span className="block truncate text-hint text-muted">{menuTitle}</span>
          </SectionRow>
        ))}
        {lost.map((id) => (
          <SectionRow
            key={id}
            label={t('cycleTracker.radar.unavailableSection')}
            isLinked
            onToggle={() => toggle(id)}
          >
            {t('cycleTracker.radar.unavailableSection')}
          </SectionRow>
        ))}
      </ul>
    </CollapsibleSection>
  );
}

type SectionRowProps = {
  label: string;
  isLinked: boolean;
  onToggle: () => void;
  children: ReactNode;
};

/**
 * The box gets its name from `label`, because `children` may spread the text over two lines and
 * cut it short. The surrounding `label` element makes a press on the text toggle the box as well.
 */
function SectionRow({ label, isLinked, onToggle, children }: SectionRowProps) {
  return (
    <li>
      <label className="-ms-1 flex min-h-11 cursor-pointer items-center gap-2 py-1">
        <Checkbox ariaLabel={label} checked={isLinked} onChange={onToggle} />
        <span className="min-w-0 break-words">{children}</span>
      </label>
    </li>
  );
}
