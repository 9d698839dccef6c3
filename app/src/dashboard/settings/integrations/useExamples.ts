import { useEffect, useState } from 'react';
import { getWebUrl } from '../../../services/getWebUrl';

const FOLDER = getWebUrl('/examples/');

/** The scripts for the phone as texts: undefined while one loads, null when it cannot be had. */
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
  // Many servers answer what they do not have with a page.
  const isScript = text.includes('const DEFAULT_API_URL') && !text.trimStart().startsWith('<');
  return answer.ok && isScript ? text : null;
}

/** Only the phone's own application makes these files, so a site may not have them yet. */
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
