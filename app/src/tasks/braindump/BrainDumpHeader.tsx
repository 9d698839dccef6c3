/*
 * Lays out the header of the card, with the title toggle, the page dots and the tool buttons. It
 * keeps no state of its own: what it shows comes from the props, and each press goes back through
 * a callback. On devices without touch, its parts are marked quiet unless the card is maximized.
 */
import { ArchiveIcon, BrainIcon, FocusIcon, ListChecksIcon } from 'lucide-react';
import type { ComponentProps } from 'react';
import { useTranslation } from 'react-i18next';
import { useTouchDevice } from '../../hooks/useTouchDevice';
import { CardHeader } from '../../ui/CardHeader';
import { ModuleHeaderButton, moduleToolClass } from '../../ui/ModuleHeaderButton';
import { ModuleTitleToggle } from '../../ui/ModuleTitleToggle';
import type { ModuleProps } from '../../ui/moduleProps';
import { PageDots } from './pages/PageDots';
import type { TaskPages } from './pages/useTaskPages';

type BrainDumpHeaderProps = Pick<ModuleProps, 'isMaximized' | 'toggleMaximize' | 'titleControl'> & {
  pages: TaskPages;
  /**
   * Has no `sourcePage` until the drag handling has loaded. While one is set, the page dots drop
   * their `quiet` class, even if the rest of the header keeps it.
   */
  drag: ComponentProps<typeof PageDots>['drag'];
  isSoloMode: boolean;
  onToggleSolo: () => void;
  onOpenArchive: () => void;
  /** Undefined while no task is done, which hides the button. */
  onClearCompleted: (() => void) | undefined;
};

export function BrainDumpHeader({
  isMaximized = false,
  toggleMaximize,
  titleControl,
  pages,
  drag,
  isSoloMode,
  onToggleSolo,
  onOpenArchive,
  onClearCompleted,
}: BrainDumpHeaderProps) {
  const { t } = useTranslation();
  // The hook must stand on the left of `||`. On the right, it would be skipped whenever the card
  // is maximized, and React requires the same hooks in every render.
  const isAlwaysShown = useTouchDevice() || isMaximized;
  return (
    <CardHeader
      quiet={!isAlwaysShown}
      title={
        <ModuleTitleToggle
          icon={BrainIcon}
          expanded={isMaximized}
          onToggle={toggleMaximize}
          control={titleControl}
        >
          Brain Dump
        </ModuleTitleToggle>
      }
      middle={
        <div className={isAlwaysShown || drag.sourcePage ? '' : 'quiet'}>
          <PageDots pages={pages} isMaximized={isMaximized} drag={drag} />
        </div>
      }
    >
      <ModuleHeaderButton
        className={moduleToolClass}
        title={t(isSoloMode ? 'brainDump.soloModeExit' : 'brainDump.soloModeHint')}
        active={isSoloMode}
        aria-pressed={isSoloMode}
        onClick={onToggleSolo}
      >
        <FocusIcon />
      </ModuleHeaderButton>
      <ModuleHeaderButton
        className={moduleToolClass}
        title={t('brainDump.viewArchived')}
        data-opens={t('brainDump.searchArchived')}
        onClick={onOpenArchive}
      >
        <ArchiveIcon />
      </ModuleHeaderButton>
      {onClearCompleted && (
        <ModuleHeaderButton
          className={moduleToolClass}
          title={t('brainDump.clearCompleted')}
          onClick={onClearCompleted}
        >
          <ListChecksIcon />
        </ModuleHeaderButton>
      )}
    </CardHeader>
  );
}
