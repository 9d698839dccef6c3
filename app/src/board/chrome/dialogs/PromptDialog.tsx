/*
 * Edits a tab's name in a dialog. The outer component supplies the frame and the heading, whose id
 * labels both the dialog and the text field. The inner one edits a draft from useTabNameDraft and
 * hands it to onConfirm, by Enter or by the button. Escape and the cancel button first set the
 * draft back to the given name.
 */
import { type ReactNode, useId } from 'react';
import { useTranslation } from 'react-i18next';
import { Button } from '../../../ui/Button';
import { Dialog } from '../../../ui/Dialog';
import { INPUT_CLASS } from '../../../ui/inputClasses';
import { selectOffered } from '../../../ui/selectOffered';
import { useTabNameDraft } from '../../state/tabNameDraft';

type PromptDialogProps = {
  isOpen: boolean;
  title: ReactNode;
  /** The tab that gets another name. */
  tab: string;
  placeholder?: string;
  onConfirm: (value: string) => void;
  onCancel: () => void;
};

/** Asks the user for the new name of a tab. */
export function PromptDialog({ isOpen, title, tab, ...props }: PromptDialogProps) {
  // One id serves twice: it names the dialog and, passed on as labelId, the field, so both are
  // announced with the title.
  const id = useId();
  return (
    <Dialog isOpen={isOpen} onClose={props.onCancel} aria-labelledby={id}>
      <h2 id={id} className="text-balance font-semibold text-body">
        {title}
      </h2>
      <Prompt key={tab} labelId={id} tab={tab} {...props} />
    </Dialog>
  );
}

type PromptProps = Pick<PromptDialogProps, 'tab' | 'placeholder' | 'onConfirm' | 'onCancel'> & {
  labelId: string;
};

/**
 * Mounted with the tab as its key, so another tab gets a fresh field instead of the previous one's
 * state.
 */
function Prompt({ labelId, tab, placeholder, onConfirm, onCancel }: PromptProps) {
  const { t } = useTranslation();
  const [value, setValue] = useTabNameDraft(tab);
  return (
    <>
      <input
        // biome-ignore lint/a11y/noAutofocus: the dialog has nothing to say but its question.
        autoFocus
        aria-labelledby={labelId}
        data-opener={`rename ${tab}`}
        value={value}
        placeholder={placeholder}
        onChange={(event) => setValue(event.target.value)}
        onFocus={selectOffered(tab)}
        onKeyDown={(event) => {
          // The event is not stopped here, so Escape still reaches whatever else listens for it
          // after the draft is reset.
          if (event.key === 'Escape') setValue(tab);
          if (event.key !== 'Enter') return;
          // What opened the dialog gets the focus back, and would be pressed by the same key.
          event.preventDefault();
          onConfirm(value);
        }}
        className={`mt-4 ${INPUT_CLASS}`}
      />
      <div className="mt-6 flex flex-wrap justify-end gap-2">
        <Button
          look="plain"
          onClick={() => {
            // The dialog's own onClose calls onCancel without this reset, so the button has to do
            // it itself.
            setValue(tab);
            onCancel();
          }}
        >
          {t('common.cancel')}
        </Button>
        <Button disabled={!value.trim()} onClick={() => onConfirm(value)}>
          {t('common.confirm')}
        </Button>
      </div>
    </>
  );
}
