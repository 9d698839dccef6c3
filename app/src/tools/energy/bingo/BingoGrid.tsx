/*
 * Draws the nine tiles of a bingo card and, once a tile is lit, a progress line above them. It
 * keeps no state: the lit tiles, the complete lines and the text are worked out from the card at
 * each render. A click reports the index of the tile to the parent, which passes a changed card
 * back.
 */
import { CheckIcon, StarIcon } from 'lucide-react';
import { useTranslation } from 'react-i18next';
import type { EnergyItem } from '../../../records/energy/energyMenu';
import { ENERGY_ACTION_ICONS } from '../../EnergyActionChip';
import { BINGO_SIZE, type BingoCard, getCompletedBingoLines } from './bingoCard';

type BingoGridProps = {
  card: BingoCard;
  /**
   * Leaves out the larger text sizes for wide containers. The icons still grow.
   */
  compact: boolean;
  getTitle: (item: EnergyItem) => string;
  getColor: (item: EnergyItem) => string;
  /**
   * Called for lit and unlit tiles alike, so the receiver decides the direction.
   */
  onToggle: (tile: number) => void;
};

export function BingoGrid({ card, compact, getTitle, getColor, onToggle }: BingoGridProps) {
  const { t } = useTranslation();
  // The dots show how many tiles are lit, not which: tiles 2, 4 and 6 fill the first three dots.
  const count = card.completed.length;
  const lines = getCompletedBingoLines(card.completed);
  const winning = new Set<number>(lines.flat());
  const progress = getProgressText();

  return (
    <>
      {count > 0 && (
        <div className="mb-3 flex shrink-0 flex-wrap items-center gap-x-3 gap-y-1 text-note">
          <p role="status" className={lines.length ? 'font-semibold text-clay-ink' : 'text-muted'}>
            {progress}
          </p>
          <div
            role="progressbar"
            aria-label={progress}
            aria-valuemin={0}
            aria-valuemax={BINGO_SIZE}
            aria-valuenow={count}
            className="flex gap-1"
          >
            {card.cells.map((_, dot) => (
              <span
                // biome-ignore lint/suspicious/noArrayIndexKey: the dots have no other identity than their place.
                key={dot}
                className={`size-2 rounded-full transition-colors ${dot < count ? 'bg-clay' : 'bg-line-strong'}`}
              />
            ))}
          </div>
        </div>
      )}
      <fieldset
        aria-label="Bingo"
        className="grid min-w-0 max-h-[100cqi] min-h-60 grow auto-rows-fr grid-cols-3 gap-2"
      >
        {card.cells.map((item, tile) => {
          const isLit = card.completed.includes(tile);
          const ActionIcon = isLit ? CheckIcon : (ENERGY_ACTION_ICONS.get(item.icon) ?? StarIcon);
          return (
            <button
              // biome-ignore lint/suspicious/noArrayIndexKey: a tile is identified by its place on the card.
              key={tile}
              type="button"
              title={getTitle(item)}
              aria-pressed={isLit}
              onClick={() => onToggle(tile)}
              className={`press flex min-w-0 flex-col items-center justify-center gap-1 overflow-hidden rounded-note border-2 p-2 text-center font-semibold text-hint ${compact ? '' : '@lg:gap-2 @lg:text-note @3xl:text-body'} ${
                isLit
                  ? `${getColor(item)} ${winning.has(tile) ? 'border-current' : 'border-transparent'}`
                  : 'border-transparent bg-sunken text-muted hover:border-line-strong hover:text-ink'
              }`}
            >
              <ActionIcon aria-hidden className="size-4 shrink-0 @lg:size-5 @3xl:size-6" />
              <span className="line-clamp-3 max-w-full wrap-anywhere">{getTitle(item)}</span>
            </button>
          );
        })}
      </fieldset>
    </>
  );

  // The order of the checks matters, since a full card also has complete lines and would otherwise
  // get the text for a win. Five lit tiles with two lines give the second text, and lit tiles
  // without a line give the last.
  function getProgressText(): string {
    if (count === BINGO_SIZE) return t('energyBingo.allDone');
    if (lines.length) return t('energyBingo.winProgress', { lines: lines.length, count });
    return t('energyBingo.progress', { count });
  }
}
