/** Hears an event of the window before anything else does. */
export function listen<Type extends keyof WindowEventMap>(
  type: Type,
  hear: (event: WindowEventMap[Type]) => void,
) {
  window.addEventListener(type, hear, true);
}

export function swallow(event: Event) {
  event.preventDefault();
  event.stopImmediatePropagation();
}
