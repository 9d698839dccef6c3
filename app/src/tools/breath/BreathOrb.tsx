/*
 * Lays a picture, a button and words over each other in one card. useBreathing runs the steps of
 * the chosen pattern and yields the current one, or nothing at rest; that step drives the orb, the
 * words and the pressed state. The picker is offered only at rest, and while it is open the
 * controls under it are inert. Choosing a pattern or closing the picker brings the focus back to
 * the button.
 */
import { RepeatIcon, WindIcon } from 'lucide-react';
import { useRef, useState } from 'react';
import { flushSync } from 'react-dom';
import { useTranslation } from 'react-i18next';
import { Card } from '../../ui/Card';
import { ModuleHeaderButton } from '../../ui/ModuleHeaderButton';
import { ModuleTitleToggle } from '../../ui/ModuleTitleToggle';
import type { ModuleProps } from '../../ui/moduleProps';
import { BREATH_PATTERNS, type BreathPattern, STEP_TEXTS } from './breathPatterns';
import { Orb } from './Orb';
import { PatternPicker } from './PatternPicker';
import { useBreathing } from './useBreathing';

type BreathOrbProps = Pick<ModuleProps, 'playSound' | 'titleControl'>;

/** An orb to breathe with: it grows with each breath in and shrinks with each breath out. */
export default function BreathOrb({ playSound, titleControl }: BreathOrbProps) {
  const { t } = useTranslation();
  const [pattern, setPattern] = useState<BreathPattern>(BREATH_PATTERNS.box);
  const [isPicking, setPicking] = useState(false);
  // count is the key of the words below. When it changes, they get a new element and enter again,
  // even if the text is the same, as with two breaths in after each other.
  const { count, step, start, stop } = useBreathing(pattern.steps, playSound);
  const orb = useRef<HTMLButtonElement>(null);

  const toggle = () => {
    // Stopping ends all sounds, which would include the sound of this click if it came first.
    if (step) stop();
    else start();
    playSound('click');
  };
  const closePicker = () => {
    // The orb is inert until the picker has gone, and an inert button cannot take the focus. A
    // normal update would render only after the call to focus.
    flushSync(() => setPicking(false));
    orb.current?.focus();
  };

  // Later elements lie above earlier ones. The button fills the whole card, so the title and the
  // switch come after it to stay within reach, and the words above it let presses through.
  return (
    <Card
      className={`relative isolate grid h-full grid-cols-[100%] grid-rows-[100%] place-items-center border-0 bg-linear-to-tr p-0 text-slate-950 shadow-lg ${pattern.look}`}
    >
      {/* Makes the gradient paler, as it would draw more attention than the cards around it. */}
      <span className="absolute inset-0 rounded-[inherit] bg-slate-300/35 dark:bg-slate-600/25" />
      <Orb step={step} />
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
            // flushSync in closePicker renders this update too, so the new look and the end of the
            // picker appear together.
            setPattern(chosen);
            closePicker();
          }}
        />
      )}
    </Card>
  );
}

/** The words keep their own layer, as taking it away after each transition would update all layers. */
const ENTERING =
  'will-change-[scale,opacity] transition-[scale,opacity] duration-(--motion-tick) ease-enter starting:scale-75 starting:opacity-0';
