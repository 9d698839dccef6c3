/*
 * Picks an icon by the scheme of a link, with a general one for unknown schemes.
 */
import {
  AppWindowIcon,
  ExternalLinkIcon,
  GlobeIcon,
  type LucideIcon,
  MailIcon,
  NotebookTextIcon,
  PhoneIcon,
} from 'lucide-react';

type LinkIconProps = { url: string; className?: string };

export function LinkIcon({ url, className = 'w-4 h-4' }: LinkIconProps) {
  const Icon = ICONS.get(schemeOf(url)) ?? ExternalLinkIcon;
  return <Icon className={className} />;
}

const ICONS = new Map<string, LucideIcon>([
  ['http', GlobeIcon],
  ['https', GlobeIcon],
  ['mailto', MailIcon],
  ['tel', PhoneIcon],
  ['vovazudid', NotebookTextIcon],
  ['notion', AppWindowIcon],
  ['vscode', AppWindowIcon],
]);

/**
 * `MAILTO:x` gives `mailto`. Text without a scheme, even an empty one, counts as a web address and
 * gives `http`.
 */
function schemeOf(url: string): string {
  return /^\s*([a-z][a-z\d+.-]*):/i.exec(url)?.[1]?.toLowerCase() ?? 'http';
}
