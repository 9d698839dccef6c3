import { useEffect, useEffectEvent, useState } from 'react';
import { whenIdle } from './whenIdle';

/**
 * A part that the first screen can do without: it loads once that stands. Should it not arrive, the
 * screen goes on without it.
 */
export function useIdleImport<Part extends object>(importer: () => Promise<Part>) {
  const [part, setPart] = useState<Part>();
  const load = useEffectEvent(() => {
    importer().then(setPart, (error) => console.warn('Failed to load a part:', error));
  });
  useEffect(() => whenIdle(() => load()), []);
  return part;
}
