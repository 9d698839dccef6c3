/*
 * Runs a handler when a key press matches a combo exactly and no text field, dialog or earlier
 * handler has a claim to it.
 */
import { useKeyDown } from '../hooks/useKeyDown';
import type { KeyCombo } from '../records/appShortcuts';
import { isTextEntryTarget } from '../writing/isTextEntryTarget';

/** Handles a shortcut in the whole window, except where its key means something else. */
export function useGlobalShortcut(
  combo: KeyCombo | null | undefined,
  handler: () => void,
  enabled = true,
) {
  useKeyDown((event) => {
    if (!enabled || !combo || !isPressed(combo, event) || isMeantElsewhere(event)) return;
    event.preventDefault();
    handler();
  });
}

export function isPressed(combo: KeyCombo, event: KeyboardEvent): boolean {
  // A modifier that the combo leaves out must not be held: a plain F doesn't match Shift with F.
  const modifiers = ['altKey', 'ctrlKey', 'metaKey', 'shiftKey'] as const;
  return (
    event.code === combo.code &&
    modifiers.every((modifier) => event[modifier] === Boolean(combo[modifier]))
  );
}

/**
 * An open modal dialog blocks shortcuts even if the focus is outside it.
 */
function isMeantElsewhere({ defaultPrevented, repeat, target }: KeyboardEvent): boolean {
  return (
    defaultPrevented ||
    repeat ||
    isTextEntryTarget(target) ||
    (target instanceof Element && target.closest('[role$="dialog"], [inert]') !== null) ||
    document.querySelector('[aria-modal="true"]') !== null
  );
}
