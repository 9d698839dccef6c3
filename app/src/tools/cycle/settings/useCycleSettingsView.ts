/*
 * Switches a module between its content and its settings, and keeps the scroll offset and the
 * button needed for the way back. A click on the button and the Escape key both end in `toggle`.
 * It reads the offset before the render and scrolls after it.
 */
import { type RefObject, useId, useRef, useState } from 'react';
import { flushSync } from 'react-dom';
import { useTranslation } from 'react-i18next';
import { useKeyDown } from '../../../hooks/useKeyDown';

/** Shows the settings in place of the module's content. Closing them restores the scroll position. */
export function useCycleSettingsView(moduleRef: RefObject<HTMLElement | null>) {
  const { t } = useTranslation();
  const id = useId();
  const [isOpen, setOpen] = useState(false);
  const button = useRef<HTMLButtonElement>(null);
  const offset = useRef(0);

  function toggle() {
    if (!isOpen) offset.current = moduleRef.current?.scrollTop ?? 0;
    flushSync(() => setOpen(!isOpen));
    // `isOpen` still has its value from before the switch, so true means that the settings have
    // just closed.
    moduleRef.current?.scrollTo(0, isOpen ? offset.current : 0);
    if (isOpen) button.current?.focus({ preventScroll: true });
  }

  const press = (event: KeyboardEvent) => {
    // Escape is left alone if another handler has used it or the button lies in an inert part.
    const isMeantElsewhere = event.defaultPrevented || button.current?.closest('[inert]');
    if (event.key !== 'Escape' || isMeantElsewhere) return;
    event.preventDefault();
    event.stopPropagation();
    toggle();
  };
  useKeyDown(press, { target: document, isOn: isOpen });

  return {
    isOpen,
    /** The `id` for `CycleSettingsView`. */
    id,
    /** The properties for the `SettingsToggleButton`. */
    toggleButton: {
      ref: button,
      active: isOpen,
      title: t('cycleTracker.radar.settings'),
      'aria-controls': id,
      onClick: toggle,
    },
  };
}
