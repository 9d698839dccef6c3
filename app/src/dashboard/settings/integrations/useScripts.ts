import { useEffect, useState } from 'react';
import { getWebUrl } from '../../../services/getWebUrl';

/** The texts of the phone scripts. Undefined while one loads, null if that failed. */
export function useScripts(names: readonly string[]) {
  const [scripts, setScripts] = useState<Record<string, string | null>>({});
  const [round, setRound] = useState(0);
  // biome-ignore lint/correctness/useExhaustiveDependencies(round): each round loads them again.
  useEffect(() => {
    const abort = new AbortController();
    setScripts({});
    for (const name of names) {
      readScript(name, abort.signal)
        .catch(() => null)
        .then((text) => {
          if (!abort.signal.aborted) setScripts((others) => ({ ...others, [name]: text }));
        });
    }
    return () => abort.abort();
  }, [names, round]);
  return { scripts, reload: () => setRound(round + 1) };
}

async function readScript(name: string, signal: AbortSignal): Promise<string | null> {
  const answer = await fetch(getWebUrl(`/examples/${name}`), { signal });
  const text = await answer.text();
  // Many servers send a page for a file that does not exist.
  const isScript = text.includes('const DEFAULT_API_URL') && !text.trimStart().startsWith('<');
  return answer.ok && isScript ? text : null;
}
