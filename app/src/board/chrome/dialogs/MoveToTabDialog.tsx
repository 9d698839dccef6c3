/*
 * Asks where the chosen cards should go: out of their tabs, to an existing tab or to a new one.
 * Each of these ways ends in `onMove` with a tab's name, so the caller alone decides what the name
 * means and when to close the dialog. The name of a new tab is kept as a draft by
 * `useTabNameDraft`.
 */
import { type ReactNode, useId } from 'react';
import { useTranslation } from 'react-i18next';
import { Button } from '../../../ui/Button';
import { Dialog } from '../../../ui/Dialog';
import { INPUT_CLASS } from '../../../ui/inputClasses';
import { ScrollArea } from '../../../ui/ScrollArea';
import { useTabNameDraft } from '../../state/tabNameDraft';

type MoveToTabDialogProps = {
  isOpen: boolean;
  onClose: () => void;
  /** The name of the first tab, which shows all cards, moves the cards out of their tabs. */
  onMove: (tab: string) => void;
  tabs: readonly string[];
  itemCount: number;
};

export function MoveToTabDialog({
  isOpen,
  onClose,
  onMove,
  tabs,
  itemCount,
}: MoveToTabDialogProps) {
  const { t } = useTranslation();
  // Keeps the ids of the headings unique in the page, since the dialog and the list are labelled
  // by them.
  const id = useId();
  // The translated name stands for the tab with all cards. `tabs` has to contain it in the same
  // wording, or it would be listed as an ordinary tab next to the entry for taking cards out.
  const all = t('pasteBoard.tabs.all');

  return (
    <Dialog
      isOpen={isOpen}
      onClose={onClose}
      aria-labelledby={`${id}-title`}
      className="flex flex-col"
    >
      <h2 id={`${id}-title`} className="text-balance font-semibold text-body">
        {t('pasteBoard.moveItemsTitle', { count: itemCount })}
      </h2>
      <h3 id={`${id}-tabs`} className="mt-4 mb-1 font-medium text-muted text-note">
        {t('pasteBoard.selectExistingTab')}
      </h3>
      <ScrollArea as="ul" aria-labelledby={`${id}-tabs`} className="-mx-3 max-h-64 min-h-24 shrink">
        <TabOption onClick={() => onMove(all)}>
          <span className="text-muted">{t('pasteBoard.removeFromTab')}</span>
        </TabOption>
        {tabs
          .filter((tab) => tab !== all)
          .map((tab) => (
            <TabOption key={tab} onClick={() => onMove(tab)}>
              {tab}
            </TabOption>
          ))}
      </ScrollArea>
      <p className="my-4 flex items-center gap-3 text-hint text-muted before:h-px before:flex-1 before:bg-line after:h-px after:flex-1 after:bg-line">
        {t('pasteBoard.orCreateNewTab')}
      </p>
      <NewTab isOnlyChoice={tabs.every((tab) => tab === all)} onMove={onMove} />
      <Button look="plain" className="mt-6 self-end" onClick={onClose}>
        {t('pasteBoard.cancel')}
      </Button>
    </Dialog>
  );
}

/**
 * `isOnlyChoice` is true if there is no tab besides the one with all cards, and also for an empty
 * list. The field then gets the focus even on touch screens, where it would otherwise wait for a
 * tap.
 */
type NewTabProps = Pick<MoveToTabDialogProps, 'onMove'> & { isOnlyChoice: boolean };

function NewTab({ isOnlyChoice, onMove }: NewTabProps) {
  const { t } = useTranslation();
  const [name, setName] = useTabNameDraft();
  // Enter doesn't go through the disabled button, so a blank name has to be stopped here as well.
  // Trimming serves only this check: “ Trips ” is handed on with its spaces.
  const move = () => {
    if (name.trim()) onMove(name);
  };
  return (
    <div className="flex gap-2">
      <input
        // biome-ignore lint/a11y/noAutofocus: what is typed next is a name. But a phone's keyboard would cover the tabs.
        autoFocus={isOnlyChoice || !matchMedia('(pointer: coarse)').matches}
        value={name}
        aria-label={t('pasteBoard.newTabPlaceholder')}
        placeholder={t('pasteBoard.newTabPlaceholder')}
        onChange={(event) => setName(event.target.value)}
        onKeyDown={(event) => {
          // Other keys, such as Escape, are left to the browser and the dialog.
          if (event.key !== 'Enter') return;
          // The button that opened the dialog gets the focus back, and would be pressed by the same key.
          event.preventDefault();
          move();
        }}
        className={`min-w-0 ${INPUT_CLASS}`}
      />
      <Button disabled={!name.trim()} onClick={move}>
        {t('pasteBoard.createButton')}
      </Button>
    </div>
  );
}

/**
 * An entry in the list of tabs. Long names wrap anywhere instead of being cut off, so that tabs
 * with the same beginning can be told apart.
 */
function TabOption({ onClick, children }: { onClick: () => void; children: ReactNode }) {
  return (
    <li>
      <button
        type="button"
        onClick={onClick}
        className="ph-no-capture press min-h-10 w-full rounded-control px-3 py-2 text-start -outline-offset-2 wrap-anywhere hover:bg-sunken coarse:min-h-11"
      >
        {children}
      </button>
    </li>
  );
}
