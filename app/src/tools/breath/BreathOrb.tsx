import { RepeatIcon, WindIcon } from 'lucide-react';
import { type CSSProperties, useRef, useState } from 'react';
import { flushSync } from 'react-dom';
import { useTranslation } from 'react-i18next';
import { Card } from '../../ui/Card';
import { ModuleHeaderButton } from '../../ui/ModuleHeaderButton';
import { ModuleTitleToggle } from '../../ui/ModuleTitleToggle';
import type { ModuleProps } from '../../ui/moduleProps';
import { BREATH_PATTERNS, type BreathPattern, STEP_TEXTS } from './breathPatterns';
import { PatternPicker } from './PatternPicker';
import { useBreathing } from './useBreathing';

type BreathOrbProps = Pick<ModuleProps, 'playSound' | 'titleControl'>;

/** An orb to breathe with: it grows with each breath in and shrinks with each breath out. */
export default function BreathOrb({ playSound, titleControl }: BreathOrbProps) {
  const { t } = useTranslation();
  const [pattern, setPattern] = useState<BreathPattern>(BREATH_PATTERNS.box);
  const [isPicking, setPicking] = useState(false);
  const { count, step, start, stop } = useBreathing(pattern.steps, playSound);
  const orb = useRef<HTMLButtonElement>(null);

  const toggle = () => {
    // Stopping silences whatever sounds, so the click comes after it.
    if (step) stop();
    else start();
    playSound('click');
  };
  const closePicker = () => {
    flushSync(() => setPicking(false));
    orb.current?.focus();
  };

  const movement = {
    '--scale': step?.scale ?? 1,
    '--breath': step ? `${step.seconds}s ${step.easing ?? 'ease-in-out'}` : '0.5s ease-out',
    '--fade': step ? '1s ease-in-out' : '0.5s ease-out',
    opacity: step ? 1 : 0.2,
  } as CSSProperties;

  return (
    <Card
      className={`relative isolate grid h-full grid-cols-[100%] grid-rows-[100%] place-items-center overflow-hidden border-0 bg-linear-to-tr p-0 text-slate-950 shadow-lg ${pattern.look}`}
    >
      {/* The bare gradient is louder than everything around it. */}
      <span className="absolute inset-0 bg-slate-300/35 dark:bg-slate-600/25" />
      <span style={movement} className={`${GLOW} ${LAYER}`} />
      <span style={movement} className={`${ORB} ${LAYER}`} />
      <div className="absolute inset-0 rounded-[inherit]" inert={isPicking}>
        <button
          ref={orb}
          type="button"
          aria-label={t('breathOrb.title')}
          aria-pressed={Boolean(step)}
          onClick={toggle}
          className="absolute inset-0 rounded-[inherit] -outline-offset-6 focus-visible:outline-slate-950"
        />
        {titleControl && (
          <h2 className="absolute start-5 top-5">
            <ModuleTitleToggle icon={WindIcon} control={titleControl} iconClassName="text-white">
              {t('breathOrb.title')}
            </ModuleTitleToggle>
          </h2>
        )}
        {!step && (
          <ModuleHeaderButton
            tone="overlay"
            title={t('breathOrb.switchMode')}
            onClick={() => setPicking(true)}
            className="absolute end-2 top-2 text-slate-950! @min-[180px]:end-4 @min-[180px]:top-4"
          >
            <RepeatIcon aria-hidden />
          </ModuleHeaderButton>
        )}
      </div>
      <div
        role="status"
        className="pointer-events-none relative col-start-1 row-start-1 text-center"
      >
        {step ? (
          <p key={count} className={ENTERING}>
            <span className="block font-bold text-2xl">{t(STEP_TEXTS[step.type])}</span>
            <span className="text-note tabular-nums">{step.seconds}s</span>
          </p>
        ) : (
          !isPicking && (
            <>
              <pattern.Icon aria-hidden className="mx-auto mb-1 size-6" />
              <p className="font-semibold text-note @min-[180px]:text-body">
                {t('breathOrb.title')}
              </p>
              <p className="hidden text-note @min-[180px]:block">{t(pattern.name)}</p>
            </>
          )
        )}
      </div>
      {isPicking && (
        <PatternPicker
          current={pattern}
          onClose={closePicker}
          onChoose={(chosen) => {
            setPattern(chosen);
            closePicker();
          }}
        />
      )}
    </Card>
  );
}

const LAYER =
  'pointer-events-none relative col-start-1 row-start-1 aspect-square scale-(--scale) rounded-full [transition:scale_var(--breath),opacity_var(--fade)] motion-reduce:scale-100 motion-reduce:transition-none';
/** Painted soft: a filter would be worked out anew for each frame of the movement. */
const GLOW = 'h-[min(40cqw,40%)] min-h-40 bg-radial from-white/35 to-transparent to-70%';
const ORB =
  'h-[min(20cqw,20%)] min-h-16 bg-white/60 shadow-[0_0_40px_rgb(255_255_255/50%)] @min-[180px]:min-h-20';
const ENTERING =
  'transition-[scale,opacity] duration-(--motion-enter) ease-enter starting:scale-75 starting:opacity-0';
