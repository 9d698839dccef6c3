import { XIcon } from 'lucide-react';
import { useTranslation } from 'react-i18next';
import { ModuleHeaderButton } from '../../../ui/ModuleHeaderButton';
import { CYCLE_STAGE_COLORS, getStageLabel, type KnownStage } from './stages';

type PhaseInfoProps = { stage: KnownStage; onClose: () => void };

/** Describes how a phase may feel, and what to plan for it. */
export function PhaseInfo({ stage, onClose }: PhaseInfoProps) {
  const { t } = useTranslation();
  const [title, experience, planning] =
    stage === 'pms'
      ? ([
          'cycleTracker.radar.pmsTitle',
          'cycleTracker.radar.pmsExperience',
          'cycleTracker.radar.pmsPlanning',
        ] as const)
      : ([
          `cycleTracker.radar.educationTitles.${stage}`,
          `cycleTracker.radar.phaseInfo.${stage}.experience`,
          `cycleTracker.radar.phaseInfo.${stage}.planning`,
        ] as const);
  return (
    <aside
      aria-label={getStageLabel(stage, t)}
      // A press on the text focuses this element, so the focus stays inside and the text stays open.
      tabIndex={-1}
      // Until it is visible, the pointer still reaches what it covers.
      className="absolute inset-x-0 top-full z-(--layer-lifted) mx-auto flex max-w-100 gap-3 rounded-inner border border-line bg-raised p-3 text-note shadow-popover transition-[opacity,visibility] delay-200 duration-(--motion-enter) starting:invisible starting:opacity-0"
    >
      <span
        style={{ backgroundColor: CYCLE_STAGE_COLORS[stage] }}
        className="w-1 shrink-0 rounded-full"
      />
      <div className="min-w-0 grow">
        <header className="flex items-center justify-between">
          <h3 className="font-semibold">{t(title)}</h3>
          <ModuleHeaderButton
            aria-label={t('cycleTracker.radar.closeInfo')}
            onClick={onClose}
            className="-me-2 -my-2 not-any-pointer-coarse:hidden"
          >
            <XIcon aria-hidden />
          </ModuleHeaderButton>
        </header>
        <p className="mt-1">{t(experience)}</p>
        <p className="mt-1 text-muted">{t(planning)}</p>
      </div>
    </aside>
  );
}
