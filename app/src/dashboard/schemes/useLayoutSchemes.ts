/*
 * Holds the saved layout schemes and changes them for the list and the dialogs. A save first looks
 * for an equal layout: a match parks the request in `duplicate` until the user answers, otherwise
 * a scheme is appended. Additions, changes and restored schemes pass through `stampScheme`. The
 * active scheme is known only by its name, so each renaming must be followed by `followRename`.
 * Presets are merged in again when the language or the list of deleted presets changes.
 */
import { useEffect, useEffectEvent, useMemo, useState } from 'react';
import { flushSync } from 'react-dom';
import { useTranslation } from 'react-i18next';
import { useStableFunctions } from '../../hooks/useStableFunctions';
import { useStickyState } from '../../hooks/useStickyState';
import { DEFAULT_LAYOUT } from '../../records/layout/defaultLayout';
import type { Layout } from '../../records/layout/layoutItems';
import type { LayoutScheme } from '../../records/layout/layoutScheme';
import type { PlaySound } from '../../services/useSound';
import { rememberDeletion } from '../../storage/rememberDeletion';
import { stampChange } from '../../storage/tombstones';
import type { DashboardLayout } from '../layout/useDashboardLayout';
import { isEqualLayout, isSameLayout } from './compareLayouts';
import { mergePresetLayouts } from './mergePresetLayouts';
import { translatePresets } from './presetLayouts';

const SCHEMES_KEY = 'nefo-saved-layouts';

type LayoutSchemesOptions = Pick<
  DashboardLayout,
  'layout' | 'loadLayout' | 'activeSchemeName' | 'setActiveSchemeName'
> & { playSound: PlaySound };

/** The current layout is already saved as `matchedName`, and the user wants to save it as `name`. */
type DuplicateLayout = { matchedName: string; name: string; layout: Layout };

/**
 * The saved schemes, presets included, and the functions to change them. An index is a place in
 * `savedLayouts`.
 */
export function useLayoutSchemes({
  layout,
  loadLayout,
  activeSchemeName,
  setActiveSchemeName,
  playSound,
}: LayoutSchemesOptions) {
  const { t } = useTranslation();
  // Must keep its identity between renders: it is a dependency of the effect below, which would
  // otherwise merge and set state after every render.
  const presets = useMemo(() => translatePresets(t), [t]);
  const [deletedPresets, setDeletedPresets] = useStickyState<readonly string[]>(
    [],
    'nefo-deleted-presets',
  );
  // The presets of a new device are its initial value, so that they don't count as changes by the user.
  const [firstSchemes] = useState(() =>
    mergePresetLayouts([], presets, DEFAULT_LAYOUT, deletedPresets),
  );
  const [savedLayouts, setSavedLayouts] = useStickyState<readonly LayoutScheme[]>(
    firstSchemes,
    SCHEMES_KEY,
  );
  const [isSaveDialogOpen, setIsSaveDialogOpen] = useState(false);
  const [duplicate, setDuplicate] = useState<DuplicateLayout | null>(null);
  const [deletedScheme, setDeletedScheme] = useState<LayoutScheme | null>(null);

  // Names can repeat, in which case the first match counts. It is `undefined` when no scheme bears
  // the active name.
  const activeScheme = savedLayouts.find(({ name }) => name === activeSchemeName);
  const followPresets = useEffectEvent(() => {
    setSavedLayouts((saved) => mergePresetLayouts(saved, presets, DEFAULT_LAYOUT, deletedPresets));
    // A preset has another name in each language, and the active scheme is stored by its name.
    const preset = presets.find(({ id }) => id === activeScheme?.id);
    // `activeScheme` belongs to the render before the merge, so it still has the old name that the
    // stored active name is compared with.
    if (activeScheme && preset) followRename(activeScheme.name, preset.name);
  });
  // biome-ignore lint/correctness/useExhaustiveDependencies: only other presets are a reason.
  useEffect(() => followPresets(), [presets, deletedPresets]);

  // Only what the user sees is compared, since a sync changes the order numbers and times of the cards.
  const isActiveSchemeDirty =
    activeScheme !== undefined && !isSameLayout(activeScheme.layout, layout);

  const append = (name: string, layout: Layout) => {
    const timestamp = Date.now();
    let at = timestamp;
    // Ids must be unique, since updates and deletions go by them. If `layout-1000` is taken, the
    // scheme becomes `layout-1001`, while its `timestamp` stays 1000.
    while (savedLayouts.some(({ id }) => id === `layout-${at}`)) at += 1;
    const scheme = { id: `layout-${at}`, name, layout, timestamp };
    setSavedLayouts((saved) => [...saved, stampScheme(scheme)]);
    playSound('save');
  };

  // Overwrites the scheme with the current layout of the dashboard. `userModified` makes
  // `mergePresetLayouts` keep this layout if the scheme is a preset.
  const update = (scheme: LayoutScheme, name: string) => {
    const changes = { name, layout, userModified: true, timestamp: Date.now() };
    setSavedLayouts((saved) =>
      saved.map((old) => (old.id === scheme.id ? stampScheme({ ...old, ...changes }) : old)),
    );
    followRename(scheme.name, name);
    playSound('save');
  };

  // Does nothing unless the renamed scheme is the active one.
  const followRename = (from: string, to: string) =>
    setActiveSchemeName((active) => (active === from ? to : active));

  const operations = useStableFunctions({
    saveLayoutScheme(name: string) {
      // Compares all the stored fields, so a layout that only looks the same, such as one with
      // another order of hidden cards, is saved without a question.
      const match = savedLayouts.find((scheme) => isEqualLayout(scheme.layout, layout));
      if (match) setDuplicate({ matchedName: match.name, name, layout });
      else append(name, layout);
    },

    resolveDuplicateScheme(merge: boolean) {
      if (!duplicate) return;
      const { matchedName, name } = duplicate;
      setDuplicate(null);
      // Uses the layout from the time of the question, not the present one.
      if (!merge) return append(name, duplicate.layout);
      // The matching scheme already has this layout, so merging changes only its name and time.
      const changes = { name, timestamp: Date.now() };
      setSavedLayouts((saved) =>
        saved.map((old) => (old.name === matchedName ? stampScheme({ ...old, ...changes }) : old)),
      );
      followRename(matchedName, name);
      playSound('save');
    },

    loadLayoutScheme(scheme: LayoutScheme) {
      loadLayout(scheme);
      playSound('success');
    },

    // `null` keeps the name. In either case the current layout is stored, and an index without a
    // scheme is ignored.
    updateLayoutScheme(index: number, name: string | null) {
      const scheme = savedLayouts[index];
      if (scheme) update(scheme, name ?? scheme.name);
    },

    deleteLayoutScheme(index: number) {
      const scheme = savedLayouts[index];
      if (!scheme) return;
      // The list is rendered without the scheme before the next lines run. From here on the index
      // is stale, so they use `scheme`.
      flushSync(() => setSavedLayouts((saved) => saved.filter(({ id }) => id !== scheme.id)));
      rememberDeletion(SCHEMES_KEY, [scheme]);
      const preset = presets.find(({ id, name }) => id === scheme.id || name === scheme.name);
      // Without this entry, the next merge would add the preset again. The set keeps each id once.
      if (preset) setDeletedPresets((ids) => [...new Set([...ids, preset.id])]);
      setDeletedScheme(scheme);
      playSound('click');
    },

    // The scheme returns at the end of the list with its old id. A preset stays listed as deleted,
    // but the merge keeps it because a saved copy exists. Clearing `deletedScheme` closes the
    // message and makes a second call do nothing.
    restoreDeletedScheme() {
      if (!deletedScheme) return;
      setSavedLayouts((saved) => [...saved, stampScheme(deletedScheme)]);
      setDeletedScheme(null);
    },

    syncActiveScheme() {
      if (!activeScheme) return;
      update(activeScheme, activeScheme.name);
      playSound('success');
    },
  });

  return {
    savedLayouts,
    isActiveSchemeDirty,
    isSaveDialogOpen,
    setIsSaveDialogOpen,
    duplicate,
    setDuplicate,
    deletedScheme,
    setDeletedScheme,
    ...operations,
  };
}

/**
 * Derived from the hook, so that a new operation reaches the components without a second
 * declaration.
 */
export type LayoutSchemes = ReturnType<typeof useLayoutSchemes>;

/**
 * The new `updatedAt` comes after the spread and so replaces the one that the scheme had.
 */
const stampScheme = (scheme: LayoutScheme): LayoutScheme => ({
  ...scheme,
  updatedAt: stampChange(SCHEMES_KEY, scheme),
});
