/*
 * Fills a module's place with its icon, its title and a short notice. Icon and title are looked up
 * by the same `id`, so both tables need an entry for it.
 */
import { useTranslation } from 'react-i18next';
import { Card } from '../../ui/Card';
import { ModuleTitleToggle } from '../../ui/ModuleTitleToggle';
import type { ModuleProps } from '../../ui/moduleProps';
import { MODULE_ICONS } from './moduleIcons';
import { MODULE_TITLES } from './moduleTitles';

type UnbuiltModuleProps = Pick<ModuleProps, 'titleControl' | 'isWidgetMode'> & {
  id: keyof typeof MODULE_TITLES;
};

/** Keeps a module's place, and says that there is nothing to use yet. */
export function UnbuiltModule({ id, titleControl, isWidgetMode }: UnbuiltModuleProps) {
  const { t } = useTranslation();
  // In widget mode the card drops its corners, border and shadow. The notice is a size container,
  // whose content does not count towards its height; it gets its height from `grow`, and the query
  // for 4rem measures the space left below the heading.
  return (
    <Card
      className={`flex h-full flex-col ${isWidgetMode ? 'rounded-none border-0 shadow-none' : ''}`}
    >
      <h2 className="flex min-h-8 items-center">
        <ModuleTitleToggle icon={MODULE_ICONS[id]} control={titleControl}>
          {t(MODULE_TITLES[id])}
        </ModuleTitleToggle>
      </h2>
      <div className="grid grow place-content-center text-balance text-center text-muted text-note [container-type:size]">
        <p className="text-ink">{t('common.moduleUnbuilt')}</p>
        {/* The lowest cards have room for one line. */}
        <p className="[@container(height<4rem)]:hidden">{t('common.moduleUnbuiltHint')}</p>
      </div>
    </Card>
  );
}
