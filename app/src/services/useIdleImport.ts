import { useEffect, useEffectEvent, useState } from 'react';
import { afterFirstScreen } from './afterFirstScreen';
import { withTextsAndStyles } from './i18n';
import { importWhenOnline } from './importWhenOnline';

/**
 * Loads a part after the first screen, or as soon as `isWanted`. If that fails, the screen works
 * without it.
 */
export function useIdleImport<Part extends object>(
  importer: () => Promise<Part>,
  isWanted = false,
) {
  const [part, setPart] = useState<Part>();
  const load = useEffectEvent(async () => {
    if (!isWanted) await afterFirstScreen;
    importWhenOnline(() => withTextsAndStyles(importer())).then(setPart, (error) =>
      console.warn('Failed to load a part:', error),
    );
  });
  // biome-ignore lint/correctness/useExhaustiveDependencies: only `isWanted` starts the loading earlier.
  useEffect(() => void load(), [isWanted]);
  return part;
}
