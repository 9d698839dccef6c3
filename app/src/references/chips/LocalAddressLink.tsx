import type { ReactNode } from 'react';
import { openExternalLink } from '../../services/openExternalLink';

/**
 * A link whose address looks like that of a card or task, but belongs to another program on this
 * device.
 */
export function LocalAddressLink({ href, children }: { href: string; children: ReactNode }) {
  return (
    <a
      href={href}
      target="_blank"
      rel="noopener noreferrer"
      onClick={(event) => openExternalLink(event, href)}
      className="wrap-anywhere text-accent-ink underline decoration-accent-ink/40 underline-offset-3 hover:decoration-current"
    >
      {children}
    </a>
  );
}
