import { useEffect, useEffectEvent } from 'react';
import { getDesktopBridge } from '../bridge/pageHost';
import type { TakenKeys } from '../bridge/takenKeys';

type Recording = {
  isRecording: boolean;
  onPress: (event: KeyboardEvent) => void;
  /**
   * Called for keys that the system gives only to the desktop application, where they then do nothing.
   */
  onTaken: (keys: TakenKeys) => void;
  /** Called when the user presses something other than a key: what is typed next is text again. */
  onLeave: () => void;
};

/** While a shortcut is recorded, passes every pressed key to `onPress` and to nothing else. */
export function useRecordedKeys({ isRecording, onPress, onTaken, onLeave }: Recording) {
  const press = useEffectEvent((event: KeyboardEvent) => {
    // The key must not press a focused button, or close a dialog with Escape.
    event.preventDefault();
    event.stopPropagation();
    // The key that started the recording may still be held down.
    if (!event.repeat) onPress(event);
  });
  const take = useEffectEvent((event: DocumentEventMap['tavrin:taken-keys']) => {
    event.preventDefault();
    onTaken(event.detail);
  });
  const leave = useEffectEvent(({ target }: PointerEvent) => {
    // The buttons that record know themselves what they end.
    if (!(target as Element).closest('[data-takes-keys]')) onLeave();
  });
  useEffect(() => {
    if (!isRecording) return;
    const hearKey = (event: KeyboardEvent) => press(event);
    const hearPress = (event: PointerEvent) => leave(event);
    const hearTaken = (event: DocumentEventMap['tavrin:taken-keys']) => take(event);
    window.addEventListener('keydown', hearKey, true);
    window.addEventListener('pointerup', hearPress, true);
    document.addEventListener('tavrin:taken-keys', hearTaken);
    const tell = (isRecording: boolean) =>
      getDesktopBridge()
        ?.settingsRecordKeys?.({ isRecording })
        .catch(() => {});
    void tell(true);
    return () => {
      void tell(false);
      window.removeEventListener('keydown', hearKey, true);
      window.removeEventListener('pointerup', hearPress, true);
      document.removeEventListener('tavrin:taken-keys', hearTaken);
    };
  }, [isRecording]);
}
