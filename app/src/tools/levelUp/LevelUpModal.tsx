import { LightbulbIcon, TrophyIcon } from 'lucide-react';
import { useRef, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Button } from '../../ui/Button';

type LevelUpModalProps = { level: number; onClose: () => void };

/** A card over the page. It blocks nothing, so the work can go on. */
export function LevelUpModal({ level, onClose }: LevelUpModalProps) {
  const { t } = useTranslation();
  const cameFrom = useRef<HTMLElement>(null);
  const [chance] = useState(Math.random);
  const cards = t('xp.levelUpCards', { returnObjects: true });
  const card = Array.isArray(cards) ? cards[Math.floor(chance * cards.length)] : undefined;

  return (
    <section
      aria-label={t('xp.levelUpTitle')}
      // A text that is being written keeps the caret, as the card may come up where the user was about to press.
      onMouseDown={(event) => event.preventDefault()}
      onFocus={({ currentTarget, relatedTarget }) => {
        if (!currentTarget.contains(relatedTarget)) cameFrom.current = relatedTarget as HTMLElement;
      }}
      className="fixed inset-x-4 bottom-[max(1rem,env(safe-area-inset-bottom))] z-(--layer-level-up) m-auto max-w-96 rounded-card border border-line bg-raised p-6 text-center text-ink shadow-popover transition-[opacity,translate,scale] duration-300 ease-enter motion-reduce:transition-none max-sm:starting:translate-y-full sm:inset-0 sm:h-fit sm:starting:scale-90 starting:opacity-0"
    >
      <span className="mx-auto grid size-14 place-items-center rounded-full bg-clay-soft text-clay-ink">
        <TrophyIcon aria-hidden className="size-6" />
      </span>
      <div role="alert">
        <h2 className="mt-4 font-bold text-xl tracking-tight">{t('xp.levelUpTitle')}</h2>
        <p className="mt-1 text-muted tabular-nums">
          {t('xp.congrats')} <strong className="font-semibold text-clay-ink">Lv.{level}</strong>
        </p>
      </div>
      {card && (
        <figure className="mt-5 rounded-inner bg-sunken p-4 text-start">
          <blockquote className="text-pretty text-body">“{card.quote}”</blockquote>
          <figcaption className="mt-1.5 truncate text-muted text-note">{card.source}</figcaption>
          <p className="mt-3 flex gap-2 border-line border-t pt-3 text-note">
            <LightbulbIcon aria-hidden className="mt-px size-4 shrink-0 text-clay" />
            {card.tipLabel}
          </p>
        </figure>
      )}
      <Button
        className="mt-5 w-full"
        onClick={() => {
          // The press took the focus away from the text that the user was writing.
          cameFrom.current?.focus({ preventScroll: true });
          onClose();
        }}
      >
        {t('xp.keepGoing')}
      </Button>
    </section>
  );
}
