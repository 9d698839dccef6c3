/*
 * Draws a dot for each menu with the one at `index` marked as current, and a dashed dot for a new
 * menu while there are fewer than `MOST_MENUS`; presses go to the caller, which holds the state.
 */
import { useTranslation } from 'react-i18next';
import { getMenuTitle } from '../../records/energy/energyTitles';
import { MOST_MENUS } from './menuEdits';
import type { useEnergyMenu } from './useEnergyMenu';

type MenuDotsProps = Pick<ReturnType<typeof useEnergyMenu>, 'menus' | 'index' | 'selectMenu'> & {
  /**
   * Separate from the hook's own `addMenu`, because `EnergyMenuView` also has to start editing
   * after it.
   */
  onAdd: () => void;
};

export function MenuDots({ menus, index, selectMenu, onAdd }: MenuDotsProps) {
  const { t } = useTranslation();
  return (
    <div className="flex items-center justify-center gap-2 coarse:gap-7">
      {menus.map((menu, at) => (
        <button
          key={menu.id}
          type="button"
          title={getMenuTitle(menu, at, t)}
          aria-current={at === index}
          onClick={() => selectMenu(at)}
          className="touch-target press size-2.5 rounded-full bg-line-strong hover:bg-faint aria-[current=true]:w-5 aria-[current=true]:bg-accent"
        />
      ))}
      {menus.length < MOST_MENUS && (
        <button
          type="button"
          title={t('neuroMenu.addNewMenu')}
          onClick={onAdd}
          className="touch-target press size-2.5 rounded-full border border-faint border-dashed hover:border-accent"
        />
      )}
    </div>
  );
}
