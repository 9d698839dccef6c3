import type { ComponentProps, ReactNode } from 'react';
import type { ReferenceTarget } from '../../records/reference/referenceLinks';
import { REFERENCE_ICONS } from '../referenceIcons';

type ReferenceChipProps = Omit<ComponentProps<'a'>, 'title'> & {
  kind: ReferenceTarget['kind'];
  title: ReactNode;
  /** More about the target, in smaller letters after the title. */
  note?: ReactNode;
  /** Makes only the icon a link, so that a press on the title reaches the text around it. */
  iconOnly: boolean;
};

export function ReferenceChip({ kind, title, note, iconOnly, href, ...link }: ReferenceChipProps) {
  const text = (
    <>
      {title}
      {note && (
        <>
          {' '}
          <small className={`text-[0.8em] ${iconOnly ? '' : 'text-muted'}`}>{note}</small>
        </>
      )}
    </>
  );
  return (
    <>
      <a
        href={href}
        data-reference-kind={kind}
        className={iconOnly ? ICON_LINK : TEXT_LINK}
        // A double click would start editing the row around the link.
        onDoubleClick={(event) => event.stopPropagation()}
        {...link}
      >
        {iconOnly ? ICONS[kind] : text}
      </a>
      {iconOnly && text}
    </>
  );
}

// Created once, since React skips elements that are the same objects as in the last render.
const ICONS = {
  board: <REFERENCE_ICONS.board className="size-3.5" />,
  task: <REFERENCE_ICONS.task className="size-3.5" />,
};

const TEXT_LINK =
  'ph-no-capture wrap-anywhere rounded-lg bg-accent-soft box-decoration-clone px-1.5 py-px text-accent-ink underline decoration-accent-ink/40 underline-offset-3 hover:decoration-current';
const ICON_LINK =
  'touch-target press -my-1 me-0.5 inline-grid size-6 place-items-center rounded-full bg-surface/60 align-middle opacity-60 hover:opacity-100 focus-visible:opacity-100';
