/** Screens hand in their player; without one, messages come without a sound. */
export type PlayMessageSound = (sound: 'save' | 'error') => void;

const SOUND_START_MS = 100;

/** The message box holds up the page, and with it a sound that has not begun. */
export async function showMessage(
  playSound: PlayMessageSound,
  sound: 'save' | 'error',
  message: string,
) {
  playSound(sound);
  await new Promise((resolve) => setTimeout(resolve, SOUND_START_MS));
  alert(message);
}
