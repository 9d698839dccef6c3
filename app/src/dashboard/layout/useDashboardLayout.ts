import { useEffect, useMemo, useState } from 'react';
import { useStableFunctions } from '../../hooks/useStableFunctions';
import { useStickyState } from '../../hooks/useStickyState';
import { DEFAULT_LAYOUT } from '../../records/layout/defaultLayout';
import type { Layout, ModuleId } from '../../records/layout/layoutItems';
import type { LayoutScheme } from '../../records/layout/layoutScheme';
import { repairLayout } from '../../records/layout/repairLayout';
import type { PlaySound } from '../../services/useSound';
import { stampAfter } from '../../utils/stampAfter';
import { isSameLayout } from '../schemes/compareLayouts';
import { moveCard, sortCards } from './cardOrder';

const MOST_STEPS = 20;

/** What undo brings back. The name is that of the scheme which another one took the place of. */
type Step = { layout: Layout; schemeName?: string | null };

type Steps = {
  /** Newest last. */
  undo: readonly Step[];
  redo: readonly Step[];
  /** The scheme that the newest step loaded, or null for the default layout, while the user is told so. */
  replacement?: string | null;
};

/** Which cards the dashboard shows, where and how large, with what the user can take back. */
export function useDashboardLayout({ playSound }: { playSound: PlaySound }) {
  const [stored, setStored] = useStickyState(DEFAULT_LAYOUT, 'nefo-layout');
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

  /** The visible cards as the grid shows them. */
  const shownLayout = useMemo(() => sortCards(layout).filter(({ visible }) => visible), [layout]);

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

  /** Answers the step that leads back. */
  const take = ({ layout: next, schemeName }: Step): Step => {
    setLayout(next);
    if (schemeName === undefined) return { layout };
    setActiveSchemeName(schemeName);
    return { layout, schemeName: activeSchemeName };
  };

  const replaceLayout = (next: Step, replacement: string | null) => {
    const before = take(next);
    // A press that changes nothing in sight must not stand before what the user wants to take back.
    if (!isSameLayout(next.layout, layout)) pushStep(before, replacement);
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

/** What is brought back is a change as well: an older stamp would lose to the copy of another device. */
function stampChangedCards(before: Layout, next: Layout): Layout {
  return next.map((card) => {
    const known = before.find(({ id }) => id === card.id);
    return known === card ? card : { ...card, updatedAt: stampAfter(known?.updatedAt) };
  });
}
