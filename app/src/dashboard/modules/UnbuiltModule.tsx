import {
  AudioLinesIcon,
  BrainIcon,
  CalendarIcon,
  LayoutDashboardIcon,
  RadarIcon,
  StickyNoteIcon,
  TimerIcon,
  UtensilsIcon,
  WindIcon,
} from 'lucide-react';
import { useTranslation } from 'react-i18next';
import { Card } from '../../ui/Card';
import { CardHeader } from '../../ui/CardHeader';
import { EmptyState } from '../../ui/EmptyState';
import { ModuleTitleToggle } from '../../ui/ModuleTitleToggle';
import type { ModuleProps } from '../../ui/moduleProps';
import { MODULE_TITLES } from './moduleTitles';

type UnbuiltModuleProps = Pick<ModuleProps, 'titleControl' | 'isWidgetMode'> & {
  id: keyof typeof MODULE_TITLES;
};

/** Keeps a module's place, and says that there is nothing to use yet. */
export function UnbuiltModule({ id, titleControl, isWidgetMode }: UnbuiltModuleProps) {
  const { t } = useTranslation();
  return (
    <Card
      className={`flex h-full flex-col ${isWidgetMode ? 'rounded-none border-0 shadow-none' : ''}`}
    >
      <CardHeader
        title={
          <ModuleTitleToggle icon={ICONS[id]} control={titleControl}>
            {t(MODULE_TITLES[id])}
          </ModuleTitleToggle>
        }
      />
      <div className="m-auto">
        <EmptyState title={t('common.moduleUnbuilt')} hint={t('common.moduleUnbuiltHint')} />
      </div>
    </Card>
  );
}

const ICONS = {
  timer: TimerIcon,
  brainDump: BrainIcon,
  neuroMenu: UtensilsIcon,
  cycle: RadarIcon,
  noise: AudioLinesIcon,
  breath: WindIcon,
  pasteboard: LayoutDashboardIcon,
  calendar: CalendarIcon,
  notes: StickyNoteIcon,
};
