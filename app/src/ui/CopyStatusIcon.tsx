/*
 * Stacks a copy icon and a tick in one grid cell and fades between them when `success` changes.
 * Both stay in the page, since an element added later would have no earlier style to fade from.
 */
import { CheckIcon, CopyIcon } from 'lucide-react';

type CopyStatusIconProps = { success: boolean; className?: string };

export function CopyStatusIcon({ success, className = 'size-4' }: CopyStatusIconProps) {
  const hidden = 'scale-75 opacity-0';
  return (
    <span
      aria-hidden="true"
      className={`inline-grid *:col-start-1 *:row-start-1 *:size-full *:transition ${className}`}
    >
      <CopyIcon className={success ? hidden : ''} />
      <CheckIcon className={`text-success ${success ? '' : hidden}`} />
    </span>
  );
}
