import { PictureInPicture2Icon } from 'lucide-react';
import { useTranslation } from 'react-i18next';
import { ModuleHeaderButton } from '../../ui/ModuleHeaderButton';

/** Moves a player from its card into a floating window, so that it stays in sight. */
export function FloatButton({ onFloat, className }: { onFloat: () => void; className: string }) {
  const { t } = useTranslation();
  return (
    <ModuleHeaderButton
      tone="inverse"
      title={t('pasteBoard.item.floatingPlay')}
      onClick={(event) => {
        event.stopPropagation();
        onFloat();
      }}
      className={`quiet absolute top-2 ${className}`}
    >
      <PictureInPicture2Icon />
    </ModuleHeaderButton>
  );
}
