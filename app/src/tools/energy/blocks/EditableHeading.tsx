import type { Dispatch, SetStateAction } from 'react';
import { flushSync } from 'react-dom';
import { useTranslation } from 'react-i18next';
import type { EnergyCategory, EnergyMenu } from '../../../records/energy/energyMenu';
import { getBlockTitle } from '../../../records/energy/energyTitles';
import { deleteBlock, renameBlock } from '../menuEdits';
import type { EditMenu } from '../useEnergyMenu';
import { DeleteButton } from './DeleteButton';
import { BEHIND_FIELD, InlineTitleInput, WAITING_FIELD } from './InlineTitleInput';

type EditableHeadingProps = {
  menu: EnergyMenu;
  block: EnergyCategory;
  edit: EditMenu;
  /**
   * The open field: the id of a block or an action, or `add-` with a block's id for a new action.
   * Two fields wait unseen: `next-` with a block's id for another action, and `name-` with the index
   * of a new block for its name.
   */
  open: string | null;
  setOpen: Dispatch<SetStateAction<string | null>>;
  close: () => void;
};

/** The title of a block. Only blocks of the user's own menus can be renamed or deleted. */
export function EditableHeading({ menu, block, edit, open, setOpen, close }: EditableHeadingProps) {
  const { t } = useTranslation();
  const title = getBlockTitle(menu, block, t);
  if (menu.type === 'preset') return <span className="truncate">{title}</span>;

  const field = {
    label: t('common.rename'),
    id: block.id,
    onSave: (typed: string) => {
      close();
      edit((latest) => renameBlock(latest, block, typed));
    },
    onCancel: close,
    onNext: () => setOpen(`next-${block.id}`),
  };
  if (open === block.id) return <InlineTitleInput {...field} value={title} />;
  return (
    <>
      {open === `name-${menu.categories.indexOf(block)}` && (
        <InlineTitleInput {...field} placeholder={title} className={`me-auto ${WAITING_FIELD}`} />
      )}
      <button
        type="button"
        data-row-start
        onClick={() => setOpen(block.id)}
        className={`press me-auto min-h-6 truncate rounded-md text-start coarse:min-h-11 ${BEHIND_FIELD}`}
      >
        {title.trim() || t('neuroMenu.newBlock')}
      </button>
      <DeleteButton
        compact
        label={t('neuroMenu.deleteBlock')}
        onDelete={() => {
          // Adds a half-written action, which would bring the deleted block back.
          flushSync(() => setOpen(null));
          edit((latest) => deleteBlock(latest, block.id));
        }}
      />
    </>
  );
}
