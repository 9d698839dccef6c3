/*
 * Fixes the content of a header button to the settings icon and reports `active` to screen readers
 * through aria-expanded.
 */
import { SettingsIcon } from 'lucide-react';
import type { ComponentProps } from 'react';
import { ModuleHeaderButton } from '../ui/ModuleHeaderButton';

/** The button that opens and closes a module's settings. */
export function SettingsToggleButton({
  active = false,
  ...props
}: Omit<ComponentProps<typeof ModuleHeaderButton>, 'children'>) {
  // As the props come last, a caller can override aria-expanded.
  return (
    <ModuleHeaderButton active={active} aria-expanded={active} {...props}>
      <SettingsIcon aria-hidden />
    </ModuleHeaderButton>
  );
}
