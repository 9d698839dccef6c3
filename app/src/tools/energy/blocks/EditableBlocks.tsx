/*
 * Lists the blocks of a menu for editing and holds the state that they share: the open field, the
 * block under a drag, and the action removed last. Every block gets the same `open`, `setOpen` and
 * `close`, so at most one field is open in the whole menu. Custom menus also get a button for a
 * new block until they have `MOST_BLOCKS`. A removed action can be put back from the toast.
 */
import { PanelsTopLeftIcon } from 'lucide-react';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { setSortDragData } from '../../../hooks/drag/sortDragData';
import { useReorderDrag } from '../../../hooks/drag/useReorderDrag';
import type { EnergyItem, EnergyMenu } from '../../../records/energy/energyMenu';
import { getEnergyItemTitle } from '../../../records/energy/energyTitles';
import type { PlaySound } from '../../../services/useSound';
import { Toast } from '../../../ui/Toast';
import { addBlock, MOST_BLOCKS, moveBlock, removeItem, restoreItem } from '../menuEdits';
import type { EditMenu } from '../useEnergyMenu';
import { EditableBlock } from './EditableBlock';

type EditableBlocksProps = { menu: EnergyMenu; edit: EditMenu; playSound: PlaySound };

export function EditableBlocks({ menu, edit, playSound }: EditableBlocksProps) {
  const { t } = useTranslation();
  const [open, setOpen] = useState<string | null>(null);
  const [over, setOver] = useState<number | null>(null);
  // `at` is the place in `menu.items` as a whole, not within the block. Only the last removal is
  // kept, so another one replaces it.
  const [removed, setRemoved] = useState<{ item: EnergyItem; at: number } | null>(null);

  const sort = useReorderDrag<string>({
    onDragStartData: setSortDragData,
    onDragOverIndexChange: setOver,
    // Places become ids before the edit runs. With blocks a, b and c, dropping a on index 2 moves
    // a to the place of c, wherever c stands in the latest menu.
    onReorder: ({ item: id, toIndex }) => {
      const target = menu.categories[toIndex];
      if (target) edit((latest) => moveBlock(latest, id, target.id));
    },
  });

  // If another field has been opened meanwhile, that one stays open.
  const close = () => setOpen((latest) => (latest === open ? null : latest));

  // The place is read from the menu that still holds the action. With items 7, 8 and 9, removing 8
  // notes place 1, and undo inserts it there again.
  const remove = (item: EnergyItem) => {
    setRemoved({ item, at: menu.items.indexOf(item) });
    edit((latest) => removeItem(latest, item.id));
    playSound('click');
  };

  return (
    <>
      {menu.categories.map((block, index) => (
        <EditableBlock
          key={block.id}
          menu={menu}
          block={block}
          edit={edit}
          playSound={playSound}
          open={open}
          setOpen={setOpen}
          close={close}
          onRemove={remove}
          // While a field is open, a drag selects text in it.
          draggable={!open}
          onDragStart={(event) => sort.handleDragStart(event, index, block.id)}
          onDragEnter={(event) => sort.handleDragEnter(event, index)}
          onDragOver={(event) => event.preventDefault()}
          onDragEnd={sort.handleDragEnd}
          className={`cursor-move ${over === index ? 'inset-ring-2 inset-ring-accent' : ''}`}
        />
      ))}
      {menu.type === 'custom' && menu.categories.length < MOST_BLOCKS && (
        <li className="grid min-h-24">
          <button
            type="button"
            onClick={() => {
              // The id of the new block is made inside the update and isn't known here. Its name
              // field is therefore opened by index: with two blocks before, `name-2` fits the
              // third.
              edit((latest) => addBlock(latest, t('neuroMenu.newBlock')));
              // A half-written action stays open.
              setOpen((latest) => latest ?? `name-${menu.categories.length}`);
            }}
            className="press flex items-center justify-center gap-2 rounded-note border border-line-strong border-dashed font-semibold text-muted text-note hover:text-ink"
          >
            <PanelsTopLeftIcon aria-hidden className="size-4" />
            {t('neuroMenu.addBlock')}
          </button>
        </li>
      )}
      {removed && (
        <Toast
          message={t('neuroMenu.deleted', { title: getEnergyItemTitle(removed.item, t) })}
          onUndo={() => edit((latest) => restoreItem(latest, removed.item, removed.at))}
          onClose={() => setRemoved(null)}
        />
      )}
    </>
  );
}
