/*
 * A placeholder panel across the full width of the grid, with an icon, a heading and a hint that
 * depends on whether the layout is being edited. Outside of editing it also has a button that
 * calls `onEdit`. While editing, that button is left out, as the mode is already on.
 */
import { LayoutGridIcon } from 'lucide-react';
import { useTranslation } from 'react-i18next';
import { Button } from '../../ui/Button';

type EmptyCanvasProps = { isLayoutEditing: boolean; onEdit: () => void };

/** Shown on the grid while all cards are hidden. */
export default function EmptyCanvas({ isLayoutEditing, onEdit }: EmptyCanvasProps) {
  const { t } = useTranslation();
  return (
    <div className="col-span-full row-span-9 flex flex-col items-center justify-center rounded-card border-2 border-line-strong border-dashed p-6 text-center">
      <LayoutGridIcon className="mb-4 size-10 text-faint" strokeWidth={1.5} />
      <h2 className="font-semibold text-lg">{t('layout.emptyCanvas')}</h2>
      <p className="mt-1 text-balance text-muted">
        {t(isLayoutEditing ? 'layout.emptyCanvasHintEdit' : 'layout.emptyCanvasHint')}
      </p>
      {!isLayoutEditing && (
        <Button className="mt-6" onClick={onEdit}>
          {t('layout.enterEditMode')}
        </Button>
      )}
    </div>
  );
}
