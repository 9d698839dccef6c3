/*
 * Joins the dashboard's layout state with the saved layouts and hands both to two popovers, a
 * toolbar and a set of dialogs. The first popover is opened from outside and only loads or resets
 * a layout, or starts the editing. The second belongs to the editing mode, is opened from the
 * toolbar, and can also save, update and delete.
 */
import { type ComponentProps, useState } from 'react';
import type { PlaySound } from '../../services/useSound';
import LayoutToolbar from '../layout/LayoutToolbar';
import type { DashboardLayout } from '../layout/useDashboardLayout';
import LayoutPopover from '../schemes/LayoutPopover';
import LayoutSchemeDialogs from '../schemes/LayoutSchemeDialogs';
import { useLayoutSchemes } from '../schemes/useLayoutSchemes';

type LayoutToolsProps = {
  dashboard: DashboardLayout;
  playSound: PlaySound;
  /** Whether the list of layouts was opened from the navigation. */
  isPopoverOpen: boolean;
  onPopoverClose: () => void;
  align: ComponentProps<typeof LayoutPopover>['align'];
};

/** The dialogs and tools for loading, saving and editing the layout of the cards. */
export default function LayoutTools({
  dashboard,
  playSound,
  isPopoverOpen,
  onPopoverClose,
  align,
}: LayoutToolsProps) {
  // Takes the whole dashboard state, because loading or saving a layout works on the same state
  // that the toolbar edits.
  const schemes = useLayoutSchemes({ ...dashboard, playSound });
  // Has an effect only during editing: the second popover also requires isLayoutEditing, and the
  // toolbar that switches this exists only then.
  const [isManagerOpen, setManagerOpen] = useState(false);
  const { isLayoutEditing, resetLayout } = dashboard;
  // What both popovers need alike, so that they show the same list and load or reset in the same
  // way.
  const shared = {
    savedLayouts: schemes.savedLayouts,
    currentLayout: dashboard.layout,
    onLoad: schemes.loadLayoutScheme,
    onReset: resetLayout,
  };
  return (
    <>
      <LayoutPopover
        {...shared}
        isOpen={isPopoverOpen}
        onClose={onPopoverClose}
        isQuickMode
        align={align}
        setIsLayoutEditing={dashboard.setIsLayoutEditing}
      />
      <LayoutPopover
        {...shared}
        isOpen={isLayoutEditing && isManagerOpen}
        onClose={() => setManagerOpen(false)}
        onSave={schemes.saveLayoutScheme}
        onUpdate={schemes.updateLayoutScheme}
        onDelete={schemes.deleteLayoutScheme}
      />
      {isLayoutEditing && (
        <LayoutToolbar
          {...dashboard}
          playSound={playSound}
          isSchemeManagerOpen={isManagerOpen}
          setIsSchemeManagerOpen={setManagerOpen}
          changedSchemeName={schemes.isActiveSchemeDirty ? dashboard.activeSchemeName : null}
          syncActiveScheme={schemes.syncActiveScheme}
          onSaveScheme={() => schemes.setIsSaveDialogOpen(true)}
        />
      )}
      <LayoutSchemeDialogs dashboard={dashboard} schemes={schemes} />
    </>
  );
}
