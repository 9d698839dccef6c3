import { useEffect, useMemo, useState } from 'react';
import { useStableFunctions } from '../../hooks/useStableFunctions';
import { useStickyState } from '../../hooks/useStickyState';
import { DEFAULT_LAYOUT } from '../../records/layout/defaultLayout';
import type { Layout, ModuleId } from '../../records/layout/layoutItems';
import { repairLayout } from '../../records/layout/repairLayout';
import type { PlaySound } from '../../services/useSound';
import { moveCard, sortCards } from './cardOrder';

const MOST_STEPS = 20;

/** Which cards the dashboard shows, where and how large, with what the user can take back. */
export function useDashboardLayout({ playSound }: { playSound: PlaySound }) {
  const [stored, setStored] = useStickyState(DEFAULT_LAYOUT, 'nefo-layout');
  const [isLayoutEditing, setIsLayoutEditing] = useState(false);
  // Newest last.
  const [steps, setSteps] = useState<{ undo: Layout[]; redo: Layout[] }>({ undo: [], redo: [] });

  const layout = useMemo(() => repairLayout(stored), [stored]);
  useEffect(() => {
    if (layout === stored) return;
    setStored(layout);
    console.info(
      'Updated layout schema (filtered invalid / backfilled zenVisible / enforced constraints)',
    );
  }, [layout, stored, setStored]);

  /** The visible cards as the grid shows them. */
  const shownLayout = useMemo(() => sortCards(layout).filter(({ visible }) => visible), [layout]);

  /** By itself for what cannot be taken back, as a scheme that is loaded. */
  const setLayout = (next: Layout) => setStored(stampChangedCards(layout, next));

  const pushLayoutHistory = (before: Layout) =>
    setSteps(({ undo }) => ({ undo: [...undo, before].slice(-MOST_STEPS), redo: [] }));

  const editLayout = (next: Layout, before = layout) => {
    if (next === before) return false;
    pushLayoutHistory(before);
    setLayout(next);
    return true;
  };
  const toggle = (id: ModuleId, mark: 'visible' | 'zenVisible') =>
    editLayout(layout.map((card) => (card.id === id ? { ...card, [mark]: !card[mark] } : card)));

  const operations = useStableFunctions({
    setLayout,
    pushLayoutHistory,
    /** Answers whether anything has changed. Undoing it brings back `before`. */
    editLayout,
    toggleModuleVisibility: (id: ModuleId) => toggle(id, 'visible'),
    toggleModuleZenVisibility: (id: ModuleId) => toggle(id, 'zenVisible'),
    resetLayout: () => editLayout(DEFAULT_LAYOUT),

    moveModule(id: ModuleId, direction: 'up' | 'down') {
      if (editLayout(moveCard(layout, id, direction))) playSound('click');
    },

    undoLayout() {
      const last = steps.undo.at(-1);
      if (!last) return;
      setSteps({ undo: steps.undo.slice(0, -1), redo: [...steps.redo, layout] });
      setLayout(last);
      playSound('pop');
    },

    redoLayout() {
      const next = steps.redo.at(-1);
      if (!next) return;
      setSteps({ undo: [...steps.undo, layout], redo: steps.redo.slice(0, -1) });
      setLayout(next);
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
    ...operations,
  };
}

export type DashboardLayout = ReturnType<typeof useDashboardLayout>;

/** What is brought back is a change as well: an older stamp would lose to the copy of another device. */
function stampChangedCards(before: Layout, next: Layout): Layout {
  const updatedAt = new Date().toISOString();
  return next.map((card) => (before.includes(card) ? card : { ...card, updatedAt }));
}
