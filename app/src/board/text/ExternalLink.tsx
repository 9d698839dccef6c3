import type { ComponentProps } from 'react';
import { openExternalLink } from '../../services/openExternalLink';

/** Opens a page outside of the application. The card around the link doesn't react to the click. */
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
