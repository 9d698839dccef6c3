import { CheckIcon } from 'lucide-react';
import type { KeyboardEvent, SyntheticEvent } from 'react';

type CheckboxProps = {
  /** Stored records may hold any value here. Only `true` counts as checked. */
  checked?: boolean | null;
  disabled?: boolean;
  onChange: (event: SyntheticEvent) => void;
  ariaLabel?: string;
  ariaLabelledBy?: string;
  className?: string;
  variant?: 'native' | 'brainDump';
  shape?: 'square' | 'circle';
};

/** A checkbox. Its events do not reach the row around it, so ticking never opens or drags the row. */
export function Checkbox({
  checked: mark,
  disabled = false,
  onChange,
  ariaLabel,
  ariaLabelledBy,
  className = '',
  variant = 'native',
  shape = 'square',
}: CheckboxProps) {
  const checked = mark === true;
  const label = { 'aria-label': ariaLabel, 'aria-labelledby': ariaLabelledBy };
  const box = `grid place-items-center border transition ${
    shape === 'circle' ? 'rounded-full' : 'rounded-[30%]'
  } ${checked ? 'border-done bg-done text-white' : ''}`;
  // Only added when checked: in a long list, hidden icons would cost as much as the rows themselves.
  const tick = checked && (
    <CheckIcon
      strokeWidth={3.5}
      className="size-3/4 transition starting:scale-70 starting:opacity-0"
    />
  );

  if (variant === 'brainDump') {
    return (
      // biome-ignore lint/a11y/useSemanticElements: a native checkbox can't take the colour of its row.
      <button
        type="button"
        role="checkbox"
        aria-checked={checked}
        disabled={disabled}
        className={`touch-target press grid size-6 shrink-0 place-items-center disabled:opacity-40 md:size-5 ${className}`}
        {...label}
        {...KEPT_FROM_THE_ROW}
        onClick={(event) => {
          event.stopPropagation();
          onChange(event);
        }}
      >
        <span
          className={`size-5 md:size-4 coarse:size-5 ${box} ${checked ? '' : 'border-current/35 bg-surface/40'}`}
        >
          {tick}
        </span>
      </button>
    );
  }

  return (
    <span
      className={`relative inline-grid size-6 shrink-0 place-items-center coarse:size-11 ${className}`}
      {...KEPT_FROM_THE_ROW}
    >
      <input
        type="checkbox"
        checked={checked}
        disabled={disabled}
        onChange={onChange}
        className="peer absolute inset-0 size-full cursor-pointer opacity-0 disabled:cursor-not-allowed"
        {...label}
      />
      <span
        className={`pointer-events-none size-4 outline-accent outline-offset-2 peer-enabled:peer-hover:border-done peer-focus-visible:outline-2 peer-disabled:opacity-40 ${box} ${checked ? '' : 'border-faint bg-surface'}`}
      >
        {tick}
      </span>
    </span>
  );
}

const stop = (event: SyntheticEvent) => event.stopPropagation();
/** All other keys, such as Escape and shortcuts, still reach the elements around it. */
const stopTicking = (event: KeyboardEvent) => {
  if (event.key === ' ' || event.key === 'Enter') event.stopPropagation();
};
const KEPT_FROM_THE_ROW = {
  onPointerDown: stop,
  onPointerMove: stop,
  onPointerUp: stop,
  onPointerCancel: stop,
  onTouchStart: stop,
  onTouchMove: stop,
  onTouchEnd: stop,
  onTouchCancel: stop,
  onMouseDown: stop,
  onDoubleClick: stop,
  onClick: stop,
  onKeyDown: stopTicking,
  onKeyUp: stopTicking,
};
