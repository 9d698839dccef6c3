import { LifeBuoyIcon } from 'lucide-react';
import type { ReactNode } from 'react';
import { useTranslation } from 'react-i18next';
import { Button } from '../../ui/Button';

type HeaderProps = {
  isHidden: boolean;
  /** Missing if the user has turned the first aid off. */
  onStuck?: () => void;
  /** Shown below the title. */
  children?: ReactNode;
};

/** The page's header. When hidden, its title stays on the page, since screen readers need it. */
export function Header({ isHidden, onStuck, children }: HeaderProps) {
  const { t } = useTranslation();
  return (
    <header
      className={`grid ${
        isHidden
          ? 'pointer-events-none -translate-y-5 grid-rows-[0fr] overflow-clip opacity-0 transition-[grid-template-rows,opacity,translate] duration-(--motion-enter)'
          : // At full height at once, so that the page can scroll back.
            'grid-rows-[1fr] transition-[opacity,translate] duration-(--motion-enter)'
      }`}
    >
      <div className="flex min-h-0 items-start justify-between gap-4">
        <div className="min-w-0 pb-8">
          <h1 className="font-extrabold text-brand">Tavrin</h1>
          <div inert={isHidden}>{children}</div>
        </div>
        {onStuck && (
          <Button look="plain" inert={isHidden} onClick={onStuck} className="max-md:hidden">
            <LifeBuoyIcon className="text-danger" />
            {t('sos.button')}
          </Button>
        )}
      </div>
    </header>
  );
}
