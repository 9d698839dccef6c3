import type { LucideIcon } from 'lucide-react';
import type { ReactNode } from 'react';
import { Switch } from '../../../ui/Switch';
import type { Feature } from '../../standalone/modulePath';
import { StandalonePageLink } from '../StandalonePageLink';

type HelpCardProps = {
  icon: LucideIcon;
  title: string;
  text: ReactNode;
  /** Set if the module also has a page of its own, to link to. */
  feature?: Feature;
  /** Set if the feature can be turned off. */
  toggle?: { checked: boolean; onChange: (checked: boolean) => void };
  /** A control beside the text. */
  control?: ReactNode;
  children?: ReactNode;
};

/** Explains one feature in a sentence or two, with its settings. */
export function HelpCard({
  icon: Icon,
  title,
  text,
  feature,
  toggle,
  control,
  children,
}: HelpCardProps) {
  return (
    <article className="hover-area @container p-5">
      <div className="flex gap-3">
        <span className="grid size-9 shrink-0 place-items-center rounded-control bg-(--tint) text-(--tone)">
          <Icon className="size-4.5" />
        </span>
        <div className="min-w-0 flex-1 text-pretty">
          {toggle ? (
            <div className="-my-1">
              <Switch {...toggle} hint={text}>
                <span className="font-semibold">{title}</span>
              </Switch>
            </div>
          ) : (
            <>
              <h4 className="font-semibold">
                {feature ? <StandalonePageLink feature={feature} label={title} /> : title}
              </h4>
              <div className="text-muted text-note">{text}</div>
            </>
          )}
        </div>
        {control && <div className="self-center">{control}</div>}
      </div>
      {children && <div className="@xs:ms-12 mt-3">{children}</div>}
    </article>
  );
}
