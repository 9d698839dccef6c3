/*
 * Reads a stored flag once on mount and, if it is set, shows a toast with a sound after a delay.
 */
import { useEffect, useEffectEvent, useState } from 'react';
import { useTranslation } from 'react-i18next';
import type { PlaySound } from '../services/useSound';
import { parseOr, readText, writeText } from '../storage/storedText';
import { Toast } from '../ui/Toast';

const IMPORTED_KEY = 'nefo-import-success';
/** Counted from the opening of the page. */
const DELAY_MS = 800;

/** An import reloads the page. Afterwards this message says that it has succeeded. */
export default function ImportSuccessToast({ playSound }: { playSound: PlaySound }) {
  const { t } = useTranslation();
  const [isShown, show] = useState(false);

  const tell = useEffectEvent(() => {
    // Cleared only when the timer fires, so an unmount before that leaves the message for the next
    // mount.
    writeText(IMPORTED_KEY, null);
    playSound('success');
    show(true);
  });
  useEffect(() => {
    if (parseOr<unknown>(readText(IMPORTED_KEY), null) !== true) return;
    // Mounted at 300 ms, it waits 500 ms; at 1000 ms the result is negative and the timer fires at
    // once.
    const timer = setTimeout(() => tell(), DELAY_MS - performance.now());
    return () => clearTimeout(timer);
  }, []);

  if (!isShown) return null;
  return (
    <Toast
      message={t('backup.importSuccessToast')}
      type="success"
      duration={2600}
      onClose={() => show(false)}
    />
  );
}
