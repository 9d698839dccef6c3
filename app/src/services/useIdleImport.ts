import { useEffect, useEffectEvent, useState } from 'react';
import { afterFirstScreen } from './afterFirstScreen';
import { withTextsAndStyles } from './i18n';
import { importWhenOnline } from './importWhenOnline';

/**
 * A part that comes after the first screen, or as soon as it is wanted. Should it not arrive, the
 * screen goes on without it.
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
  // biome-ignore lint/correctness/useExhaustiveDependencies: who wants it now does not wait on.
  useEffect(() => void load(), [isWanted]);
  return part;
}
