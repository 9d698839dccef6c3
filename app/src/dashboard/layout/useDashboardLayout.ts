import { useEffect, useMemo, useState } from 'react';
import { useStableFunctions } from '../../hooks/useStableFunctions';
import { useStickyState } from '../../hooks/useStickyState';
import { DEFAULT_LAYOUT } from '../../records/layout/defaultLayout';
import type { Layout, ModuleId } from '../../records/layout/layoutItems';
import type { LayoutScheme } from '../../records/layout/layoutScheme';
import { repairLayout } from '../../records/layout/repairLayout';
import type { PlaySound } from '../../services/useSound';
import { stampAfter } from '../../utils/stampAfter';
import { isTextEntryTarget } from '../../writing/isTextEntryTarget';
import { findWrittenField } from '../../writing/stayInField';
import { useKeptView } from '../../writing/useKeptView';
import { isSameLayout } from '../schemes/compareLayouts';
import { moveCard, sortCards } from './cardOrder';

const MOST_STEPS = 20;

/** What an undo restores. `schemeName` is set if the edit had loaded another saved layout. */
type Step = { layout: Layout; schemeName?: string | null };

type Steps = {
  /** The newest step is the last one. */
  undo: readonly Step[];
  redo: readonly Step[];
  /** The layout that the last step loaded, for a message: its name, or null for the default layout. */
  replacement?: string | null;
};

/** The cards of the dashboard with their places and sizes, and the functions to change and undo them. */
export function useDashboardLayout({ playSound }: { playSound: PlaySound }) {
  const [stored, setStored, isOwn] = useStickyState(DEFAULT_LAYOUT, 'nefo-layout');
  const [isLayoutEditing, setIsLayoutEditing] = useState(false);
  const [activeSchemeName, setActiveSchemeName] = useStickyState<string | null>(
    null,
    'nefo-active-scheme-name',
  );
  const [steps, setSteps] = useState<Steps>({ undo: [], redo: [] });

  const layout = useMemo(() => repairLayout(stored), [stored]);
  useEffect(() => {
    if (layout === stored) return;
    setStored(layout);
    console.info(
      'Updated layout schema (filtered invalid / backfilled zenVisible / enforced constraints)',
    );
  }, [layout, stored, setStored]);

  const visible = useMemo(() => sortCards(layout).filter(({ visible }) => visible), [layout]);
  /** The visible cards in the order of the grid. While the user is writing here, no other window changes them. */
  const shownLayout = useKeptView(visible, (before) =>
    !isOwn && isTextEntryTarget(findWrittenField()) ? before : visible,
  );

  const setLayout = (next: Layout) => setStored(stampChangedCards(layout, next));

  const pushStep = (step: Step, replacement?: string | null) =>
    setSteps(({ undo }) => ({ undo: [...undo, step].slice(-MOST_STEPS), redo: [], replacement }));

  const pushLayoutHistory = (before: Layout) => pushStep({ layout: before });

  const editLayout = (next: Layout, before = layout) => {
    if (next === before) return false;
    pushLayoutHistory(before);
    setLayout(next);
    return true;
  };

  /** Applies a step, and returns the step that reverts it. */
  const take = ({ layout: next, schemeName }: Step): Step => {
    setLayout(next);
    if (schemeName === undefined) return { layout };
    setActiveSchemeName(schemeName);
    return { layout, schemeName: activeSchemeName };
  };

  const replaceLayout = (next: Step, replacement: string | null) => {
    const before = take(next);
    // Loading the same layout again changes nothing visible, so it needs no undo.
    if (!isSameLayout(next.layout, layout)) pushStep(before, replacement);
  };

  const toggle = (id: ModuleId, mark: 'visible' | 'zenVisible') =>
    editLayout(layout.map((card) => (card.id === id ? { ...card, [mark]: !card[mark] } : card)));

  const operations = useStableFunctions({
    setLayout,
    pushLayoutHistory,
    /** Returns whether anything changed. An undo restores `before`. */
    editLayout,
    toggleModuleVisibility: (id: ModuleId) => toggle(id, 'visible'),
    toggleModuleZenVisibility: (id: ModuleId) => toggle(id, 'zenVisible'),
    resetLayout: () => replaceLayout({ layout: DEFAULT_LAYOUT }, null),
    loadLayout: ({ layout, name }: LayoutScheme) =>
      replaceLayout({ layout, schemeName: name }, name),
    forgetReplacement: () => setSteps(({ undo, redo }) => ({ undo, redo })),

    moveModule(id: ModuleId, direction: 'up' | 'down') {
      if (editLayout(moveCard(layout, id, direction))) playSound('click');
    },

    undoLayout() {
      const last = steps.undo.at(-1);
      if (!last) return;
      setSteps({ undo: steps.undo.slice(0, -1), redo: [...steps.redo, take(last)] });
      playSound('pop');
    },

    redoLayout() {
      const next = steps.redo.at(-1);
      if (!next) return;
      setSteps({ undo: [...steps.undo, take(next)], redo: steps.redo.slice(0, -1) });
      playSound('switch');
    },
  });

  return {
    layout,
    shownLayout,
    isLayoutEditing,
    setIsLayoutEditing,
    canUndo: steps.undo.length > 0,
    canRedo: steps.redo.length > 0,
    replacement: steps.replacement,
    activeSchemeName,
    setActiveSchemeName,
    ...operations,
  };
}

export type DashboardLayout = ReturnType<typeof useDashboardLayout>;

/** A restored card needs a new time too, or else an older copy from another device would replace it. */
function stampChangedCards(before: Layout, next: Layout): Layout {
  return next.map((card) => {
    const known = before.find(({ id }) => id === card.id);
    return known === card ? card : { ...card, updatedAt: stampAfter(known?.updatedAt) };
  });
}
