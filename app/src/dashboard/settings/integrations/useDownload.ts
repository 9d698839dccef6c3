import { useEffect, useState } from 'react';
import { getWebUrl } from '../../../services/getWebUrl';

/** The address of a file, or null if the site does not have it yet. Only a phone can make it. */
export function useDownload(name: string): string | null {
  const address = getWebUrl(`/examples/${name}`);
  const [isThere, setThere] = useState(false);
  useEffect(() => {
    const abort = new AbortController();
    fetch(address, { method: 'HEAD', signal: abort.signal }).then(
      ({ ok, headers }) => setThere(ok && !headers.get('content-type')?.startsWith('text/html')),
      () => {},
    );
    return () => abort.abort();
  }, [address]);
  return isThere ? address : null;
}
