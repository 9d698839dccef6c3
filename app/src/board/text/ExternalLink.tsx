import type { ComponentProps } from 'react';
import { openExternalLink } from '../../services/openExternalLink';

/** Leads out of the application, and tells the card around it nothing of the click. */
export function ExternalLink({ href, ...link }: ComponentProps<'a'>) {
  return (
    <a
      {...link}
      href={href}
      target="_blank"
      rel="noopener noreferrer"
      onClick={(event) => openExternalLink(event, href)}
    />
  );
}
