/*
 * Shows the breathing patterns as a grid of buttons over the card and reports the choice. Clicks
 * on the cover, its header and the close button end in `onClose`, because they bubble up to the
 * outer element, so the close button needs no handler of its own. A click on a pattern is stopped
 * on its way and calls `onChoose` instead.
 */
import { XIcon } from 'lucide-react';
import { useTranslation } from 'react-i18next';
import { ModuleHeaderButton } from '../../ui/ModuleHeaderButton';
import { ScrollArea } from '../../ui/ScrollArea';
import { BREATH_PATTERNS, type BreathPattern, STEP_TEXTS } from './breathPatterns';

type PatternPickerProps = {
  /**
   * Compared by identity with the entries of `BREATH_PATTERNS`, so a copy with the same content
   * would leave every button unpressed and set no focus.
   */
  current: BreathPattern;
  onChoose: (pattern: BreathPattern) => void;
  onClose: () => void;
};

/** A list of patterns that covers the card. Any press beside a pattern closes it, also by the button. */
export function PatternPicker({ current, onChoose, onClose }: PatternPickerProps) {
  const { t } = useTranslation();
  // Joins the steps for the tooltip: the `478` pattern gives its translated words with 4s, 7s and
  // 8s, separated by dashes.
  const describe = ({ steps }: BreathPattern) =>
    steps.map(({ type, seconds }) => `${t(STEP_TEXTS[type])} ${seconds}s`).join(' - ');

  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: The keyboard has Escape and the button.
    <div
      onClick={onClose}
      onKeyDown={(event) => {
        if (event.key !== 'Escape') return;
        // Without this, the same key would also close the dialog or window around the card.
        event.preventDefault();
        onClose();
      }}
      className="absolute inset-0 flex flex-col gap-2 rounded-[inherit] bg-slate-950/65 p-3 @min-[180px]:p-4 text-white backdrop-blur-md transition-opacity duration-(--motion-enter) starting:opacity-0"
    >
      <header className="flex items-center justify-between ps-1 font-semibold text-body">
        <span className="truncate">{t('breathOrb.switchMode')}</span>
        <ModuleHeaderButton tone="overlay" aria-label={t('common.close')}>
          <XIcon aria-hidden />
        </ModuleHeaderButton>
      </header>
      <ScrollArea className="-m-1 grid min-h-0 grow auto-rows-[minmax(min-content,1fr)] gap-2 p-1 @min-[180px]:grid-cols-2">
        {Object.values(BREATH_PATTERNS).map((pattern) => (
          <button
            key={pattern.name}
            ref={pattern === current ? focus : undefined}
            type="button"
            title={describe(pattern)}
            aria-pressed={pattern === current}
            onClick={(event) => {
              // Without this, the click would go on to the outer element and `onClose` would run
              // after `onChoose`.
              event.stopPropagation();
              onChoose(pattern);
            }}
            className="press flex min-w-0 flex-col items-center justify-center gap-1.5 rounded-note bg-white/10 px-1.5 py-2 text-center font-semibold text-note hover:bg-white/20 focus-visible:outline-white aria-pressed:bg-white aria-pressed:text-slate-950"
          >
            {t(pattern.name)}
            <span className="line-clamp-2 rounded-lg bg-slate-950/70 px-2 py-0.5 font-normal text-hint text-white">
              {t(pattern.scenario)}
            </span>
          </button>
        ))}
      </ScrollArea>
    </div>
  );
}

/**
 * Stands outside the component to keep its identity: React calls a ref callback again when it gets
 * a new function, so an inline one would pull the focus back at each render. React passes null
 * when the button goes away.
 */
const focus = (button: HTMLButtonElement | null) => button?.focus();
