import { useTranslation } from 'react-i18next';
import { PAGE_COLOR_ORDER, PAGE_COLORS, type PageSetting } from './pageSettings';

type PageNameFieldProps = {
  value: PageSetting;
  onChange: (change: Partial<PageSetting>) => void;
  onSave: (isBlur: boolean) => void;
  onCancel: () => void;
};

export function PageNameField({ value, onChange, onSave, onCancel }: PageNameFieldProps) {
  const { t } = useTranslation();
  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: it only listens to the field and the buttons inside.
    <div
      onBlur={({ currentTarget, relatedTarget }) => {
        if (!currentTarget.contains(relatedTarget)) onSave(true);
      }}
      onKeyDown={(event) => {
        if (event.key !== 'Escape') return;
        event.preventDefault();
        event.stopPropagation();
        onCancel();
      }}
      className="flex items-center gap-2 coarse:gap-7"
    >
      <input
        // biome-ignore lint/a11y/noAutofocus: the user asked to write here.
        autoFocus
        value={value.name}
        aria-label={t('brainDump.renamePartition')}
        placeholder={t('brainDump.renamePartitionPlaceholder')}
        onFocus={({ target }) => target.select()}
        onChange={({ target }) => onChange({ name: target.value })}
        onKeyDown={(event) => {
          if (event.key !== 'Enter') return;
          // The focus goes back to the page's dot, which would take the same key as a press.
          event.preventDefault();
          onSave(false);
        }}
        className="ph-no-capture w-32 coarse:w-24 bg-transparent py-1 outline-hidden placeholder:text-muted coarse:text-base"
      />
      {PAGE_COLOR_ORDER.map((color) => (
        <button
          key={color}
          type="button"
          aria-label={t(`brainDump.pageColors.${color}`)}
          aria-pressed={value.color === color}
          // Keeps the focus in the field, so that the on-screen keyboard stays open.
          onMouseDown={(event) => event.preventDefault()}
          onClick={() => onChange({ color })}
          className={`touch-target press size-4 rounded-full border ${PAGE_COLORS[color].swatch} ${value.color === color ? 'scale-125 border-ink' : 'border-transparent'}`}
        />
      ))}
    </div>
  );
}
