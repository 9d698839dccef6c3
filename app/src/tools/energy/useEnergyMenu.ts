/*
 * Joins the stored menus with the selected place and offers the actions that change them. An empty
 * stored list is shown as the defaults, and `edit` and `addMenu` start from these too, so the
 * first change stores them along with it.
 */
import { useState } from 'react';
import { flushSync } from 'react-dom';
import { useTranslation } from 'react-i18next';
import { type EnergyMenu, NEURO_MENU_KEY } from '../../records/energy/energyMenu';
import { rememberDeletion } from '../../storage/rememberDeletion';
import { stampChange } from '../../storage/tombstones';
import { isWriting } from '../../writing/caret';
import { useKeptView } from '../../writing/useKeptView';
import { useSharedChoice } from '../../writing/useSharedChoice';
import { createMenu, keepMenus, withMenu } from './menuEdits';
import { useNeuroMenus } from './useNeuroMenus';

export type EditMenu = (change: (menu: EnergyMenu) => EnergyMenu) => void;

/** The user's menus and the selected one. With `isKept`, the selection is stored for the next time. */
export function useEnergyMenu(isKept: boolean) {
  const { t } = useTranslation();
  const [stored, setMenus, defaults] = useNeuroMenus(t);
  // Both states are created on each render, as hooks must run in the same order, and `isKept` only
  // picks one.
  const kept = useSharedChoice(0, 'nefo-energy-selected-menu', isWriting);
  const passing = useState(0);
  const [selected, selectMenu] = isKept ? kept : passing;

  const orDefaults = (menus: readonly EnergyMenu[]) => (menus.length ? menus : defaults);
  const latest = orDefaults(stored);
  // The selected menu is known by its place, which another window may change in mid-sentence.
  const menus = useKeptView(latest, (before) => (isWriting() ? keepMenus(before, latest) : latest));
  // A place past the end falls back to the first menu.
  const index = menus[selected] ? selected : 0;
  const menu = menus[index] as EnergyMenu;

  const edit: EditMenu = (change) =>
    setMenus((latest) =>
      withMenu(orDefaults(latest), menu, index).map((one) => {
        // Only the selected menu changes. Its marks and time come after the result of `change`, so
        // they override it.
        if (one.id !== menu.id) return one;
        const updatedAt = stampChange(NEURO_MENU_KEY, one);
        return { ...change(one), userModified: true, isDraft: false, updatedAt };
      }),
    );

  const addMenu = () => {
    const added = createMenu(menus);
    setMenus((latest) => [...orDefaults(latest), added]);
    selectMenu(menus.length);
  };

  const deleteMenu = () => {
    // Both changes are applied together before the deletion is remembered.
    flushSync(() => {
      setMenus((latest) => latest.filter(({ id }) => id !== menu.id));
      selectMenu(0);
    });
    rememberDeletion(NEURO_MENU_KEY, [menu]);
  };

  return { menus, index, menu, selectMenu, edit, addMenu, deleteMenu };
}
