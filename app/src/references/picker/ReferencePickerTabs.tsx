import type { TFunction } from 'i18next';
import { REFERENCE_PICKER_TABS, type ReferencePickerTab, SOURCE_NAMES } from './pickerTabs';

type ReferencePickerTabsProps = {
  active: ReferencePickerTab;
  onChange: (tab: ReferencePickerTab) => void;
  /** The picker's id. The ids of the tabs and of their panel begin with it. */
  id: string;
  t: TFunction;
};

/**
 * The tabs of the popup. They never get the focus, which stays in the text field. Its keys change the
 * tab.
 */
export function ReferencePickerTabs({ active, onChange, id, t }: ReferencePickerTabsProps) {
  const names = { ...SOURCE_NAMES, create: t('pasteBoard.links.newTab') };
  return (
    <div
      role="tablist"
      aria-label={t('pasteBoard.links.referencePickerTitle')}
      className="flex rounded-full bg-sunken p-0.5"
    >
      {REFERENCE_PICKER_TABS.map((tab) => (
        <button
          key={tab}
          type="button"
          role="tab"
          id={`${id}-tab-${tab}`}
          aria-selected={tab === active}
          aria-controls={`${id}-panel`}
          tabIndex={-1}
          onMouseDown={(event) => event.preventDefault()}
          onClick={() => onChange(tab)}
          className="press min-h-7 min-w-0 flex-1 truncate rounded-full border border-transparent px-3 font-medium text-muted text-note hover:text-ink aria-selected:border-line aria-selected:bg-raised aria-selected:text-ink coarse:min-h-11"
        >
          {names[tab]}
        </button>
      ))}
    </div>
  );
}
