import { useEffect, useState } from 'react';
import { getWebUrl } from '../../../services/getWebUrl';

const FOLDER = getWebUrl('/examples/');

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
  const answer = await fetch(FOLDER + name, { signal });
  const text = await answer.text();
  // Many servers send a page for a file that does not exist.
  const isScript = text.includes('const DEFAULT_API_URL') && !text.trimStart().startsWith('<');
  return answer.ok && isScript ? text : null;
}

/** The address of a file, or null if the site does not have it yet. Only a phone can make it. */
export function useDownload(name: string): string | null {
  const [isThere, setThere] = useState(false);
  useEffect(() => {
    const abort = new AbortController();
    fetch(FOLDER + name, { method: 'HEAD', signal: abort.signal }).then(
      ({ ok, headers }) => setThere(ok && !headers.get('content-type')?.startsWith('text/html')),
      () => {},
    );
    return () => abort.abort();
  }, [name]);
  return isThere ? FOLDER + name : null;
}
