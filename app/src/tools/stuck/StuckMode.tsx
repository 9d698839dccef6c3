/*
 * Fills the screen with a dialog that shows one question at a time from a fixed list. The only
 * state is the index of the question: "next" raises it, and on the last question it closes the
 * dialog instead. Yes and exit close it at once. All of them call the same onClose without an
 * argument, so the caller does not learn the answer.
 */
import { ActivityIcon, GlassWaterIcon, LayersIcon, UtensilsIcon, VolumeXIcon } from 'lucide-react';
import { useId, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Button } from '../../ui/Button';
import { Dialog } from '../../ui/Dialog';

/** First aid for users who can't get started. It asks about one likely cause after another. */
export default function StuckMode({ onClose }: { onClose: () => void }) {
  const { t } = useTranslation();
  const questionId = useId();
  const [index, setIndex] = useState(0);
  // The fallback gives the type checker a step for any number. The buttons keep the index between
  // 0 and 4.
  const { step, Icon } = STUCK_STEPS[index] ?? STUCK_STEPS[0];
  const isLast = index === STUCK_STEPS.length - 1;

  return (
    <Dialog
      isOpen
      onClose={onClose}
      aria-labelledby={questionId}
      className="fixed! inset-0 grid max-w-none place-items-center rounded-none border-0 bg-page/95 p-6 backdrop-blur-2xl"
    >
      <div className="flex w-full max-w-md flex-col items-center text-center">
        <span className="mb-8 grid motion-safe:animate-bounce [animation-duration:3s] size-20 place-items-center rounded-full bg-clay-soft text-clay-ink">
          <Icon aria-hidden className="size-9" />
        </span>
        <div aria-live="polite">
          <h2
            id={questionId}
            className="text-balance font-bold text-2xl tracking-tight md:text-4xl"
          >
            {t(`sos.steps.${step}.question`)}
          </h2>
          <p className="mt-3 text-balance text-lg text-muted">{t(`sos.steps.${step}.sub`)}</p>
        </div>
        <Button className="mt-10 min-h-14 w-full" onClick={onClose}>
          {t('sos.yes', { action: t(`sos.steps.${step}.action`) })}
        </Button>
        <Button
          look="plain"
          className="mt-3 min-h-14 w-full"
          onClick={isLast ? onClose : () => setIndex(index + 1)}
        >
          {t('sos.next')}
        </Button>
        <button
          type="button"
          onClick={onClose}
          className="touch-target mt-8 text-muted text-note underline underline-offset-4 hover:text-ink"
        >
          {t('sos.exit')}
        </button>
      </div>
    </Dialog>
  );
}

/**
 * The questions come in this order. Each `step` is part of the translation keys for question, sub
 * and action, so a new step needs all three texts. `as const` keeps the names as literals and lets
 * the type checker know that the first entry exists.
 */
const STUCK_STEPS = [
  { step: 'physical', Icon: ActivityIcon },
  { step: 'water', Icon: GlassWaterIcon },
  { step: 'hunger', Icon: UtensilsIcon },
  { step: 'environment', Icon: VolumeXIcon },
  { step: 'task', Icon: LayersIcon },
] as const;
