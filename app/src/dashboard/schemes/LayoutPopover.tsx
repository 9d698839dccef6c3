/*
 * Lists the saved layouts and, outside quick mode, has one field that serves both to save the
 * current layout and to rename a scheme. `renaming` decides which: while it is set, the field
 * edits that scheme's name, and the draft of a new name waits in `newName`. Schemes are shown in a
 * sorted order, but the callbacks take places in `savedLayouts`, so each index is looked up just
 * before the call. The popover changes no scheme itself; new lists and layouts come back through
 * the props.
 */
import { LightbulbIcon, PencilRulerIcon, RotateCcwIcon, XIcon } from 'lucide-react';
import { type FormEvent, useId, useRef, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { useSessionDraft } from '../../hooks/useSessionDraft';
import type { Layout } from '../../records/layout/layoutItems';
import type { LayoutScheme } from '../../records/layout/layoutScheme';
import { EmptyState } from '../../ui/EmptyState';
import { ModuleHeaderButton } from '../../ui/ModuleHeaderButton';
import { ScrollArea } from '../../ui/ScrollArea';
import { isSameLayout } from './compareLayouts';
import { sortByNewest } from './mergePresetLayouts';
import { SchemeCard } from './SchemeCard';
import { SchemePanel, type SchemePanelProps } from './SchemePanel';

type LayoutPopoverProps = Pick<SchemePanelProps, 'onClose' | 'align'> & {
  isOpen: boolean;
  savedLayouts: readonly LayoutScheme[];
  currentLayout: Layout;
  onLoad: (scheme: LayoutScheme) => void;
  onReset: () => void;
  /**
   * When the list is opened from the navigation, it only loads layouts. Otherwise it also saves,
   * renames and deletes them.
   */
  isQuickMode?: boolean;
  setIsLayoutEditing?: (isEditing: boolean) => void;
  onSave?: (name: string) => void;
  /** The index is a place in `savedLayouts`. */
  onUpdate?: (index: number, name: string) => void;
  onDelete?: (index: number) => void;
};

/**
 * The list of saved layouts. It stays mounted while it is closed, so that a half-written name is kept.
 */
export default function LayoutPopover({
  isOpen,
  onClose,
  savedLayouts,
  currentLayout,
  onLoad,
  onReset,
  isQuickMode = false,
  align,
  setIsLayoutEditing,
  onSave,
  onUpdate,
  onDelete,
}: LayoutPopoverProps) {
  const { t } = useTranslation();
  const refusalId = useId();
  const field = useRef<HTMLInputElement>(null);
  const [newName, setNewName] = useSessionDraft('nefo-layout-name-draft');
  // Holds the id with the edited name, not an index, because the list can change during a rename.
  const [renaming, setRenaming] = useState<Pick<LayoutScheme, 'id' | 'name'> | null>(null);
  const [refusal, setRefusal] = useState('');
  // Must stay below the hooks, since React needs the same hooks in the same order whether the list
  // is open or closed.
  if (!isOpen) return null;

  const isCurrent = ({ layout }: LayoutScheme) => isSameLayout(layout, currentLayout);
  // Undefined as well when the scheme was deleted during its rename. The typed text then stays in
  // the field and is submitted as a new layout.
  const renamed = savedLayouts.find(({ id }) => id === renaming?.id);
  // `??` lets a name that the user has emptied stay empty; `||` would bring up the draft of the
  // new layout in the middle of a rename.
  const text = renaming?.name ?? newName;
  // Schemes without a description come first. The sort is stable, so both groups stay newest
  // first: with A described and newest, then B and C without, the order is B, C, A. It sorts in
  // place, so `sortByNewest` must return an array of its own.
  const schemes = sortByNewest(savedLayouts).sort(
    (a, b) => Number(Boolean(a.description)) - Number(Boolean(b.description)),
  );

  const write = (name: string) => {
    // A refusal applies to the text and layout at the time of submitting, so typing takes it away.
    setRefusal('');
    if (renaming) setRenaming({ ...renaming, name });
    else setNewName(name);
  };
  /** Empties the field. After another layout was renamed, the half-written name of a new one is back. */
  const clear = () => {
    setRefusal('');
    if (renaming) setRenaming(null);
    else setNewName('');
  };
  const rename = (scheme: LayoutScheme) => {
    const name = text.trim();
    // Saves the name typed for the previous scheme before `setRenaming` replaces it. With "Hours"
    // typed for Timeline, pressing Rename on another card first updates Timeline. An empty or
    // unchanged name is dropped.
    if (renamed && name && name !== renamed.name) onUpdate?.(savedLayouts.indexOf(renamed), name);
    setRefusal('');
    setRenaming(scheme);
    // The scheme is loaded as well, so the user sees the layout whose name is being edited.
    onLoad(scheme);
    field.current?.focus();
  };

  const submit = (event: FormEvent) => {
    // Keeps the browser from submitting the form itself, which would reload the page.
    event.preventDefault();
    const name = text.trim();
    // Compares layouts, not names, so a layout counts as saved whatever it is called.
    const same = savedLayouts.find(isCurrent);
    if (!name) return;
    if (renamed) {
      // Refused only if name and layout are both unchanged. With the old name but a changed
      // layout, the update goes ahead.
      if (name === renamed.name && isCurrent(renamed)) return setRefusal(t('layout.noChanges'));
      onUpdate?.(savedLayouts.indexOf(renamed), name);
    } else {
      // For example, saving "Evenings" while the layout equals "Mornings" names "Mornings" in the
      // message. Returning before `clear` leaves the typed name for another try.
      if (same) return setRefusal(t('layout.duplicateLayoutAlert', { name: same.name }));
      onSave?.(name);
    }
    clear();
  };

  return (
    <SchemePanel
      title={t(isQuickMode ? 'layout.switchScheme' : 'layout.schemeManager')}
      align={align}
      isQuickMode={isQuickMode}
      onClose={onClose}
      tools={
        <>
          {isQuickMode && (
            <ModuleHeaderButton
              title={t('layout.edit')}
              onClick={() => {
                // Editing happens on the dashboard itself, so the list closes.
                setIsLayoutEditing?.(true);
                onClose();
              }}
            >
              <PencilRulerIcon />
            </ModuleHeaderButton>
          )}
          <ModuleHeaderButton title={t('layout.resetToDefault')} onClick={onReset}>
            <RotateCcwIcon />
          </ModuleHeaderButton>
        </>
      }
    >
      {!isQuickMode && (
        <form onSubmit={submit} className="px-4 pb-3">
          <div className="composer items-center ps-4">
            <input
              ref={field}
              value={text}
              onChange={({ target }) => write(target.value)}
              placeholder={t(
                renamed ? 'layout.renameSchemePlaceholder' : 'layout.saveNewSchemePlaceholder',
              )}
              aria-label={t('layout.inputPlaceholder')}
              aria-invalid={Boolean(refusal)}
              aria-describedby={refusal ? refusalId : undefined}
              className="ph-no-capture composer-field"
            />
            {renamed && (
              <ModuleHeaderButton title={t('common.clear')} onClick={clear}>
                <XIcon />
              </ModuleHeaderButton>
            )}
            <button
              type="submit"
              disabled={!text.trim()}
              className="composer-send press touch-target w-auto rounded-full px-4 font-semibold text-note"
            >
              {t(renamed ? 'layout.update' : 'layout.save')}
            </button>
          </div>
          {refusal && (
            <p id={refusalId} role="alert" className="px-2 pt-2 text-note text-warning-ink">
              {refusal}
            </p>
          )}
        </form>
      )}

      <ScrollArea axis="managed" className="min-h-0 px-4 pb-2">
        {savedLayouts.length === 0 && <EmptyState title={t('layout.noSchemes')} />}
        <ul className="flex flex-col gap-2">
          {schemes.map((scheme) => (
            <SchemeCard
              key={scheme.id}
              scheme={scheme}
              isCurrent={isCurrent(scheme)}
              isRenamed={scheme === renamed}
              isLocked={renamed !== undefined}
              onLoad={() => {
                // In quick mode a choice ends the visit; in the manager the list stays open for
                // further changes.
                onLoad(scheme);
                if (isQuickMode) onClose();
              }}
              tools={
                isQuickMode
                  ? undefined
                  : {
                      onRename: () => rename(scheme),
                      // `indexOf` compares by identity, so the sorted list must hold the very
                      // objects of `savedLayouts`. The index from `map` would point to another
                      // scheme wherever the two orders differ.
                      onDelete: () => onDelete?.(savedLayouts.indexOf(scheme)),
                    }
              }
            />
          ))}
        </ul>
      </ScrollArea>

      <p className="flex items-center gap-2 border-line border-t px-5 py-3 text-hint text-muted">
        <LightbulbIcon className="size-3.5 shrink-0 text-clay" />
        {t(isQuickMode ? 'layout.clickToSwitchTip' : 'layout.manageSchemesTip')}
      </p>
    </SchemePanel>
  );
}
