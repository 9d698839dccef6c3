/*
 * Runs a short roulette over the given actions and stops at the last one drawn. One state value
 * holds both the current action and the number of steps taken, and the step count alone decides
 * whether it is rolling. A timer advances the steps until the limit, after which the buttons
 * appear to accept the action, roll again or cancel. The focus follows the same switch.
 */
import { SparklesIcon } from 'lucide-react';
import { useEffect, useEffectEvent, useRef, useState } from 'react';
import { useTranslation } from 'react-i18next';
import type { EnergyItem } from '../../records/energy/energyMenu';
import { getEnergyItemTitle } from '../../records/energy/energyTitles';
import { Button } from '../../ui/Button';
import type { ModuleProps } from '../../ui/moduleProps';
import { ENERGY_ACTION_ICONS } from '../EnergyActionChip';

type RandomPickProps = Pick<ModuleProps, 'playSound'> & {
  items: readonly EnergyItem[];
  getColor: (item: EnergyItem) => string;
  onChoose: (item: EnergyItem) => void;
  onClose: () => void;
};

/**
 * 20 steps of 100 ms make a roll of about two seconds.
 */
const STEPS = 20;
const STEP_MS = 100;

/** Covers the menu, and draws one of its actions at random. */
export function RandomPick({ items, getColor, playSound, onChoose, onClose }: RandomPickProps) {
  const { t } = useTranslation();
  // The list must not be empty, because the cast hides an undefined result. With 5 items, a random
  // 0.7 gives floor(3.5), so index 3. The same action can come up twice in a row.
  const draw = () => items[Math.floor(Math.random() * items.length)] as EnergyItem;
  const [{ item, step }, setPick] = useState(() => ({ item: draw(), step: 0 }));
  const isRolling = step < STEPS;

  // An effect event reads the latest step and items without being a dependency, so the interval is
  // not restarted at each tick. The tick from step 19 to 20 draws the final action and plays the
  // sound.
  const turn = useEffectEvent(() => {
    setPick({ item: draw(), step: step + 1 });
    if (step + 1 === STEPS) playSound('success');
  });
  useEffect(() => {
    if (!isRolling) return;
    const timer = setInterval(() => turn(), STEP_MS);
    return () => clearInterval(timer);
  }, [isRolling]);

  const overlay = useRef<HTMLDivElement>(null);
  // During the roll there are no buttons, so the overlay takes the focus and can receive Escape.
  // Once settled, the first button gets it.
  useEffect(() => {
    const settled = isRolling ? null : overlay.current?.querySelector('button');
    (settled ?? overlay.current)?.focus();
  }, [isRolling]);

  // The text stays the same during the roll, so the status region does not announce each passing
  // action.
  const title = isRolling ? t('neuroMenu.rolling') : getEnergyItemTitle(item, t);
  const ActionIcon = ENERGY_ACTION_ICONS.get(item.icon) ?? SparklesIcon;
  return (
    <div
      ref={overlay}
      role="dialog"
      aria-label={t('neuroMenu.randomSelect')}
      tabIndex={-1}
      onKeyDown={(event) => {
        if (event.key !== 'Escape') return;
        // Without this, the same key would also close the dialog or window around the card.
        event.preventDefault();
        onClose();
      }}
      className="absolute inset-0 z-(--layer-lifted) flex flex-col items-center overflow-y-auto rounded-[inherit] bg-surface p-5 text-center outline-hidden transition-opacity duration-(--motion-enter) starting:opacity-0"
    >
      <div className="my-auto flex max-w-full flex-col items-center gap-4">
        <span
          className={`grid size-20 shrink-0 place-items-center rounded-full ${getColor(item)} ${
            isRolling ? 'motion-safe:animate-spin motion-reduce:invisible' : SETTLING
          }`}
        >
          <ActionIcon aria-hidden className="size-9" />
        </span>
        <p role="status" className="font-semibold text-lg wrap-anywhere">
          {title}
        </p>
        {!isRolling && (
          <div className="flex flex-wrap justify-center gap-2">
            <Button onClick={() => onChoose(item)}>{t('neuroMenu.pickThis')}</Button>
            <Button
              look="plain"
              onClick={() => {
                playSound('click');
                // Step 0 makes `isRolling` true again, which starts a new interval.
                setPick({ item: draw(), step: 0 });
              }}
            >
              {t('neuroMenu.retry')}
            </Button>
            <Button look="plain" onClick={onClose}>
              {t('neuroMenu.cancel')}
            </Button>
          </div>
        )}
      </div>
    </div>
  );
}

const SETTLING = 'motion-safe:animate-[bounce_0.6s_1]';
