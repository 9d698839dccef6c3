/*
 * Renders one large button that starts and stops brown noise. `useBrownNoise` owns the sound, and
 * its `isPlaying` picks the label, the icons, the colours and whether the bars are mounted. As the
 * hook reports the noise as playing until its fade has ended, a press to stop changes the look
 * only half a second later.
 */
import { PauseIcon, PlayIcon, Volume2Icon, VolumeXIcon } from 'lucide-react';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Card } from '../../ui/Card';
import type { ModuleProps } from '../../ui/moduleProps';
import { type NoiseBar, NoiseBars } from './NoiseBars';
import { useBrownNoise } from './useBrownNoise';

/** A button for soft brown noise, which covers distracting sounds. */
export default function NoiseStrip({ playSound }: Pick<ModuleProps, 'playSound'>) {
  const { t } = useTranslation();
  const { isPlaying, toggle } = useBrownNoise();
  // Passed as a function, so the bars are drawn once per mount. New heights in each render would
  // also be new keys in `NoiseBars`, which would replace the elements whose animations it has
  // collected.
  const [bars] = useState(drawBars);
  const SpeakerIcon = isPlaying ? Volume2Icon : VolumeXIcon;
  const ActionIcon = isPlaying ? PauseIcon : PlayIcon;

  return (
    <Card className="h-full min-h-25 overflow-hidden border-0 p-0">
      <button
        type="button"
        aria-pressed={isPlaying}
        onClick={() => {
          playSound('click');
          toggle();
        }}
        className={`relative isolate flex size-full min-h-25 items-center gap-3 rounded-[inherit] px-5 text-start transition-colors duration-(--motion-enter) -outline-offset-6 focus-visible:outline-current ${isPlaying ? PLAYING : OFF}`}
      >
        {isPlaying && <NoiseBars bars={bars} />}
        <SpeakerIcon aria-hidden className="size-5 shrink-0" />
        <span className="min-w-0 grow">
          <span className="block truncate font-semibold text-body">
            {t(isPlaying ? 'noiseStrip.muting' : 'noiseStrip.title')}
          </span>
          <span className="block truncate text-note">{t('noiseStrip.brownNoise')}</span>
        </span>
        <span
          className={`grid size-11 shrink-0 place-items-center rounded-full transition-[rotate] duration-(--motion-enter) ${isPlaying ? 'bg-white/20' : '-rotate-90 bg-current/10'}`}
        >
          <ActionIcon aria-hidden className="size-4 fill-current" />
        </span>
      </button>
    </Card>
  );
}

const PLAYING = 'bg-amber-800 text-white';
const OFF = 'bg-amber-100 text-amber-900 dark:bg-warning-soft dark:text-warning-ink';

/**
 * A draw of 0.2 gives a height of 20 percent, or a pulse of 0.7 seconds.
 */
const drawBars = (): NoiseBar[] =>
  Array.from({ length: 15 }, () => ({
    height: Math.random() * 100,
    seconds: 0.5 + Math.random(),
  }));
