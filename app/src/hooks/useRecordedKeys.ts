import { useEffect, useEffectEvent } from 'react';
import { getDesktopBridge } from '../bridge/pageHost';
import type { TakenKeys } from '../bridge/takenKeys';

type Recording = {
  isRecording: boolean;
  onPress: (event: KeyboardEvent) => void;
  /** Hears of keys that the system gives to the shell alone, which then do nothing else. */
  onTaken: (keys: TakenKeys) => void;
};

/** Hands each key that is pressed to whoever records a shortcut, and to nobody else. */
export function useRecordedKeys({ isRecording, onPress, onTaken }: Recording) {
  const press = useEffectEvent((event: KeyboardEvent) => {
    // No button may take the key for a press, and no dialog close at Escape.
    event.preventDefault();
    event.stopPropagation();
    // The key that started the recording may still be held.
    if (!event.repeat) onPress(event);
  });
  const take = useEffectEvent((event: DocumentEventMap['tavrin:taken-keys']) => {
    event.preventDefault();
    onTaken(event.detail);
  });
  useEffect(() => {
    if (!isRecording) return;
    const hearKey = (event: KeyboardEvent) => press(event);
    const hearTaken = (event: DocumentEventMap['tavrin:taken-keys']) => take(event);
    window.addEventListener('keydown', hearKey, true);
    document.addEventListener('tavrin:taken-keys', hearTaken);
    const tell = (isRecording: boolean) =>
      getDesktopBridge()
        ?.settingsRecordKeys?.({ isRecording })
        .catch(() => {});
    void tell(true);
    return () => {
      void tell(false);
      window.removeEventListener('keydown', hearKey, true);
      document.removeEventListener('tavrin:taken-keys', hearTaken);
    };
  }, [isRecording]);
}
