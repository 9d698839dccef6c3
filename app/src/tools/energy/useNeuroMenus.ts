import type { TFunction } from 'i18next';
import { type SetStateAction, useCallback, useEffect, useMemo, useState } from 'react';
import { useStickyState } from '../../hooks/useStickyState';
import { noteEdits } from '../../records/editTimes';
import { defaultNeuroMenus } from '../../records/energy/defaultNeuroMenus';
import {
  type EnergyMenu,
  LEGACY_CYCLE_ENERGY_MENU_ID,
  NEURO_MENU_KEY,
  stripLegacyCycleEnergyMenu,
} from '../../records/energy/energyMenu';
import { hasAccount } from '../../storage/hasAccount';
import { reportLocalFailure } from '../../storage/reportLocalFailure';
import { addTombstones } from '../../storage/tombstones';

/** Returns the stored menus, a function that changes them, and the default menus for an empty list. */
export function useNeuroMenus(t: TFunction) {
  const [defaults] = useState(() => defaultNeuroMenus(t));
  const [known, store] = useStickyState(defaults, NEURO_MENU_KEY);
  const menus = useMemo(() => stripLegacyCycleEnergyMenu(known), [known]);

  const setMenus = useCallback(
    (change: SetStateAction<readonly EnergyMenu[]>) =>
      store((latest) => {
        const next =
          change instanceof Function ? change(stripLegacyCycleEnergyMenu(latest)) : change;
        return hasAccount() ? next.map((menu) => noteChanges(latest, menu)) : next;
      }),
    [store],
  );

  useEffect(() => {
    if (menus === known) return;
    if (buryMenu(LEGACY_CYCLE_ENERGY_MENU_ID)) setMenus((latest) => latest);
  }, [menus, known, setMenus]);

  return [menus, setMenus, defaults] as const;
}

/** Another device may have changed other actions of the menu. */
function noteChanges(known: readonly EnergyMenu[], menu: EnergyMenu): EnergyMenu {
  const before = known.find(({ id }) => id === menu.id);
  return before && before !== menu ? noteEdits(before, menu) : menu;
}

/** Records the deletion, or else a merge would restore the menu. If this fails, the menu must stay. */
function buryMenu(id: string): boolean {
  try {
    addTombstones(NEURO_MENU_KEY, [id]);
    return true;
  } catch (error) {
    reportLocalFailure(error);
    return false;
  }
}
