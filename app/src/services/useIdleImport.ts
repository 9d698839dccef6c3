import { useEffect, useEffectEvent, useState } from 'react';
import { afterFirstScreen } from './afterFirstScreen';
import { withTextsAndStyles } from './i18n';
import { importWhenOnline } from './importWhenOnline';

/**
 * A part that comes after the first screen. Should it not arrive, the screen goes on without it.
 */
export function useIdleImport<Part extends object>(importer: () => Promise<Part>) {
  const [part, setPart] = useState<Part>();
  const load = useEffectEvent(async () => {
    await afterFirstScreen;
    importWhenOnline(() => withTextsAndStyles(importer())).then(setPart, (error) =>
      console.warn('Failed to load a part:', error),
    );
  });
  useEffect(() => void load(), []);
  return part;
}
