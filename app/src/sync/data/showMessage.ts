/** Plays the sound of a message. Screens hand it in; without it, messages are silent. */
export type PlayMessageSound = (sound: 'save' | 'error') => void;

const SOUND_START_MS = 100;

/** Shows a message box. It halts the page, so the sound gets a moment to begin before. */
export async function showMessage(
  playSound: PlayMessageSound,
  sound: 'save' | 'error',
  message: string,
) {
  playSound(sound);
  await new Promise((resolve) => setTimeout(resolve, SOUND_START_MS));
  alert(message);
}
