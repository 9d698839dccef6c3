/*
 * Shows one block of the menu while it is edited: its actions as chips that can be dragged,
 * renamed and removed, and behind them a chip that adds another. The parent holds `open`, a string
 * that names the field being written in, so a chip shows its field or its button by comparing that
 * string with its own key. Changes go up through `edit` as functions of the latest menu, not as
 * finished menus, so they also fit a menu that has changed since this render. Removal goes to
 * `onRemove` instead, because the parent keeps the action for its undo.
 */
import { PlusIcon, XIcon } from 'lucide-react';
import { type ComponentProps, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { setSortDragData } from '../../../hooks/drag/sortDragData';
import { useReorderDrag } from '../../../hooks/drag/useReorderDrag';
import { resolveEnergyItemColor } from '../../../records/energy/energyColors';
import type { EnergyItem } from '../../../records/energy/energyMenu';
import { getEnergyItemTitle } from '../../../records/energy/energyTitles';
import type { PlaySound } from '../../../services/useSound';
import { focusNeighbour } from '../../../ui/focusNeighbour';
import { EnergyActionLabel, energyActionChipClass } from '../../EnergyActionChip';
import { addItem, moveItem, renameItem } from '../menuEdits';
import { BlockPaper } from './BlockPaper';
import { EditableHeading } from './EditableHeading';
import { BEHIND_FIELD, InlineTitleInput, WAITING_FIELD } from './InlineTitleInput';

/**
 * The heading is built here from the same props, so callers can't pass one. The other props of
 * `BlockPaper` stay open to them.
 */
type EditableBlockProps = Omit<ComponentProps<typeof BlockPaper>, 'heading'> &
  ComponentProps<typeof EditableHeading> & {
    playSound: PlaySound;
    onRemove: (item: EnergyItem) => void;
  };

/**
 * What is left in `props`, such as the drag handlers that move the whole block, ends up on the
 * `li` of `BlockPaper`.
 */
export function EditableBlock({
  menu,
  block,
  edit,
  playSound,
  open,
  setOpen,
  close,
  onRemove,
  ...props
}: EditableBlockProps) {
  const { t } = useTranslation();
  const [over, setOver] = useState<number | null>(null);
  const items = menu.items.filter(({ category }) => category === block.id);
  // Enter first saves, which calls `close`, and then calls this. So `open` goes from `next-b` to
  // null and back to `next-b`, and the field is mounted anew and empty for the next action.
  const onNext = () => setOpen(`next-${block.id}`);

  const sort = useReorderDrag<EnergyItem>({
    onDragStartData: setSortDragData,
    onDragOverIndexChange: setOver,
    // `toIndex` counts within this block, not within `menu.items`, which holds the actions of all
    // blocks. It is therefore turned into the id of the action at that place, which still fits if
    // the latest menu has another order.
    onReorder: ({ item, toIndex }) => {
      const target = items[toIndex];
      if (target) edit((latest) => moveItem(latest, item.id, target.id));
    },
    // The block around the action can be dragged too, and must not move with it.
    stopPropagation: { start: true, end: true },
  });

  // An empty field cancels by itself, but one with only spaces is still handed over. It closes
  // here too, without a new action or a sound.
  const add = (title: string) => {
    close();
    if (!title.trim()) return;
    edit((latest) => addItem(latest, block, title));
    playSound('success');
  };
  // The title is stored without outer spaces, so ` Walk ` becomes `Walk`. A blank one keeps the
  // old title.
  const rename = (item: EnergyItem, typed: string) => {
    close();
    const title = typed.trim();
    if (!title) return;
    edit((latest) => renameItem(latest, block, item.id, title));
    playSound('success');
  };

  // Shared by the opened field and the waiting one. Both have the same id and so the same draft.
  // Leaving the field keeps a text open, since `saveOnBlur` is false, but closes a blank field.
  const newAction = {
    label: t('neuroMenu.addItemPlaceholder'),
    id: `add-${block.id}`,
    placeholder: t('neuroMenu.addItemPlaceholder'),
    saveOnBlur: false,
    onSave: add,
    onCancel: close,
    onNext,
  };

  return (
    <BlockPaper
      block={block}
      heading={<EditableHeading {...{ menu, block, edit, open, setOpen, close }} />}
      {...props}
    >
      {items.map((item, index) => {
        const title = getEnergyItemTitle(item, t);
        // Ids of actions are numbers, while `open` is a string. An open chip can't be dragged, so
        // that the pointer can select text in its field.
        const isOpen = open === String(item.id);
        return (
          <li
            key={item.id}
            data-record-id={item.id}
            draggable={!isOpen}
            onDragStart={(event) => sort.handleDragStart(event, index, item)}
            onDragEnter={(event) => sort.handleDragEnter(event, index)}
            onDragEnd={sort.handleDragEnd}
            className={`hover-area relative cursor-move coarse:pe-1 ${CHIP} ${resolveEnergyItemColor(item, block)} ${over === index ? 'inset-ring-2 inset-ring-accent' : ''}`}
          >
            {isOpen ? (
              <InlineTitleInput
                label={t('common.rename')}
                id={String(item.id)}
                value={title}
                onSave={(typed) => rename(item, typed)}
                onCancel={close}
                onNext={onNext}
                className="font-bold text-xs"
              />
            ) : (
              <>
                <button
                  type="button"
                  data-row-start
                  title={title}
                  onClick={() => setOpen(String(item.id))}
                  className="flex min-w-0 items-center gap-1.5 rounded-md"
                >
                  <EnergyActionLabel icon={item.icon} title={title} />
                </button>
                <button
                  type="button"
                  aria-label={`${t('common.delete')}: ${title}`}
                  onClick={({ currentTarget }) => {
                    // Must come before the removal, while the button still has its place among its
                    // neighbours.
                    focusNeighbour(currentTarget);
                    onRemove(item);
                  }}
                  className="quiet press absolute -end-1.5 -top-1.5 grid size-4 place-items-center rounded-full bg-solid text-on-solid coarse:static coarse:h-11 coarse:w-8 coarse:bg-transparent coarse:text-current"
                >
                  <XIcon aria-hidden className="size-3" />
                </button>
              </>
            )}
          </li>
        );
      })}
      <li className="min-w-0 max-w-full">
        {open === `add-${block.id}` ? (
          <InlineTitleInput {...newAction} className={NEW_CHIP} />
        ) : (
          <>
            {open === `next-${block.id}` && (
              <InlineTitleInput {...newAction} className={`${NEW_CHIP} ${WAITING_FIELD}`} />
            )}
            <button
              type="button"
              onClick={() => setOpen(`add-${block.id}`)}
              className={`press border border-line-strong border-dashed font-semibold text-muted text-xs hover:text-ink ${CHIP} ${BEHIND_FIELD}`}
            >
              <PlusIcon aria-hidden className="size-3.5" />
              {t('neuroMenu.addItem')}
            </button>
          </>
        )}
      </li>
    </BlockPaper>
  );
}

const CHIP = `coarse:min-h-11 coarse:py-0 ${energyActionChipClass}`;
/**
 * Built from `CHIP`, so it has to stand below it.
 */
const NEW_CHIP = `border border-line-strong bg-surface font-bold text-xs ${CHIP}`;
