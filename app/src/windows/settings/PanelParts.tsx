/*
 * Small building blocks shared by the settings panels: a heading with a copy button, a status line
 * for the cloud key, a compact button and a scrollable code block.
 */
import type { ComponentProps } from 'react';
import { Button } from '../../ui/Button';
import type { useCloudKey } from './useCloudKey';
import type { DesktopSettings } from './useSettings';

/**
 * Panels receive the hook's result instead of calling it, so they share one cloud key state.
 */
export type KeyPanelProps = { settings: DesktopSettings; cloudKey: ReturnType<typeof useCloudKey> };

type CopyRowProps = {
  id: string;
  title?: string;
  label: string;
  disabled: boolean;
  onCopy: () => void;
};

/**
 * The heading is rendered even without a title, which keeps the button at the right edge.
 */
export const CopyRow = ({ id, title, label, disabled, onCopy }: CopyRowProps) => (
  <div className="flex items-center justify-between gap-2">
    <h3 className="font-medium text-note">{title}</h3>
    <Small id={id} disabled={disabled} onClick={onCopy}>
      {label}
    </Small>
  </div>
);

export function KeyStatus({ id, settings, cloudKey }: KeyPanelProps & { id: string }) {
  const { text, isError } = cloudKey.status;
  // A status text may be a key of these texts or a finished message; an unknown one is shown
  // unchanged.
  const texts: Partial<Record<string, string>> = settings.copy.api;
  return (
    <p
      id={id}
      role="status"
      data-error={isError}
      className="text-muted text-note empty:hidden data-[error=true]:text-danger-ink"
    >
      {texts[text] ?? text}
    </p>
  );
}

/**
 * A passed `className` replaces the compact look entirely, unlike in `Code`, which adds it.
 */
export const Small = (props: ComponentProps<typeof Button>) => (
  <Button look="plain" className="min-h-9 px-4 py-1 text-note coarse:min-h-11" {...props} />
);

export const Code = ({ className = '', ...props }: ComponentProps<'pre'>) => (
  <pre
    // biome-ignore lint/a11y/noNoninteractiveTabindex: long code must scroll by keyboard, too.
    tabIndex={0}
    className={`custom-scrollbar w-full overflow-auto whitespace-pre-wrap rounded-control bg-sunken p-3 font-mono text-hint wrap-anywhere ${className}`}
    {...props}
  />
);
