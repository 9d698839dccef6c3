/*
 * Shows one of two things, depending on the card: a button that archives the unsaved lit tiles, or
 * a note with a link once nothing is left to save. The state comes from the card alone, so
 * lighting another tile brings the button back.
 */
import { ArchiveIcon } from 'lucide-react';
import { useTranslation } from 'react-i18next';
import { getWebUrl } from '../../../services/getWebUrl';
import { ModuleHeaderButton } from '../../../ui/ModuleHeaderButton';
import { type BingoCard, getUnsavedTiles } from './bingoCard';

type SaveTilesProps = { card: BingoCard; onSave: () => void };

/** Saves the lit tiles to the archive. Then a link to the archive takes its place. */
export function SaveTiles({ card, onSave }: SaveTilesProps) {
  const { t } = useTranslation();
  const count = getUnsavedTiles(card).length;
  // Stays true after a saved tile is switched off, so a card with saved [0] and no lit tiles still
  // shows the link.
  const isSaved = card.saved.length > 0;

  if (isSaved && !count) {
    return (
      <p role="status" className="self-center text-end text-muted text-note @2xs:whitespace-nowrap">
        {t('energyBingo.savedToBrainDump')}{' '}
        <a
          href={getWebUrl('/brain-dump?view=archived')}
          target="_blank"
          rel="noopener noreferrer"
          title={t('energyBingo.openBrainDump')}
          className="touch-target font-medium text-accent-ink underline underline-offset-3"
        >
          BrainDump
        </a>
      </p>
    );
  }
  // With saved [0, 4] and completed [0, 4, 8], the count is 1 and the text speaks of new tiles.
  // Without any lit tile the button is disabled.
  const label = isSaved
    ? t('energyBingo.saveNewCompleted', { count })
    : count
      ? t('energyBingo.saveCompleted', { count })
      : t('energyBingo.saveIdle');
  return (
    <ModuleHeaderButton title={label} active={count > 0} disabled={!count} onClick={onSave}>
      <ArchiveIcon aria-hidden />
      {count > 0 && (
        <span aria-hidden className="tabular-nums @lg:hidden">
          {count}
        </span>
      )}
      <span className="hidden truncate @lg:inline">{label}</span>
    </ModuleHeaderButton>
  );
}
