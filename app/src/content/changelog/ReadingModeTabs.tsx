/*
 * Renders the titles of the two pages twice: as buttons for a narrow notebook and as plain column
 * heads for a wide one. Both sets are in the document, and the container width of 52rem decides
 * which is displayed. The chosen mode belongs to the parent, so a click only reports it and the
 * new state comes back as a prop.
 */
import { useTranslation } from 'react-i18next';
import { READING_MODES, type ReadingMode } from './readingModes';

type ReadingModeTabsProps = {
  readingMode: ReadingMode;
  onReadingModeChange: (mode: ReadingMode) => void;
};

/** The titles of the notebook's two pages. If there is room for only one page, they select it. */
export function ReadingModeTabs({ readingMode, onReadingModeChange }: ReadingModeTabsProps) {
  const { t } = useTranslation();
  // The pressed state of a button also drives its styling, so what is seen and what a screen
  // reader announces cannot drift apart.
  return (
    <div className="sticky top-(--changelog-sticky-top,0px) z-(--layer-lifted) ms-(--time-margin)">
      {/* biome-ignore lint/a11y/useSemanticElements: a field set is for a form. */}
      <div
        role="group"
        aria-label={t('common.changelogReadingMode')}
        className="changelog-reading-tabs grid grid-cols-2 @min-[52rem]/changelog:hidden"
      >
        {READING_MODES.map(({ mode, label, voice }) => (
          <button
            key={mode}
            type="button"
            aria-pressed={mode === readingMode}
            onClick={() => onReadingModeChange(mode)}
            className={`min-h-11 border-transparent border-b-2 px-3 py-1.5 text-muted -outline-offset-4 transition-colors hover:text-ink aria-pressed:border-ink aria-pressed:text-ink ${voice}`}
          >
            {t(label)}
          </button>
        ))}
      </div>
      <div className="changelog-paper-head hidden @min-[52rem]/changelog:grid @min-[52rem]/changelog:grid-cols-2">
        {READING_MODES.map(({ mode, label, voice, page }) => (
          <p key={mode} className={`px-8 pt-4 pb-3 ${voice} ${page}`}>
            {t(label)}
          </p>
        ))}
      </div>
    </div>
  );
}
