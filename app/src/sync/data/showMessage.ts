import type { PlaySound } from '../../services/useSound';

const SOUND_START_MS = 100;

/** The message box holds up the page, and with it a sound that has not begun. */
export async function showMessage(playSound: PlaySound, sound: 'save' | 'error', message: string) {
  playSound(sound);
  await new Promise((resolve) => setTimeout(resolve, SOUND_START_MS));
  alert(message);
}
