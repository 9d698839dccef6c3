import { type ReactNode, useId, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Button } from '../../../ui/Button';
import { Dialog } from '../../../ui/Dialog';
import { INPUT_CLASS } from '../../../ui/inputClasses';

type PromptDialogProps = {
  isOpen: boolean;
  title: ReactNode;
  defaultValue?: string;
  placeholder?: string;
  onConfirm: (value: string) => void;
  onCancel: () => void;
};

/** Asks the user for a name. */
export function PromptDialog({ isOpen, title, defaultValue = '', ...props }: PromptDialogProps) {
  const id = useId();
  return (
    <Dialog isOpen={isOpen} onClose={props.onCancel} aria-labelledby={id}>
      <h2 id={id} className="text-balance font-semibold text-body">
        {title}
      </h2>
      <Prompt key={defaultValue} labelId={id} defaultValue={defaultValue} {...props} />
    </Dialog>
  );
}

type PromptProps = Pick<PromptDialogProps, 'placeholder' | 'onConfirm' | 'onCancel'> & {
  labelId: string;
  defaultValue: string;
};

function Prompt({ labelId, defaultValue, placeholder, onConfirm, onCancel }: PromptProps) {
  const { t } = useTranslation();
  const [value, setValue] = useState(defaultValue);
  return (
    <>
      <input
        // biome-ignore lint/a11y/noAutofocus: the dialog has nothing to say but its question.
        autoFocus
        aria-labelledby={labelId}
        value={value}
        placeholder={placeholder}
        onChange={(event) => setValue(event.target.value)}
        onFocus={(event) => event.target.select()}
        onKeyDown={(event) => {
          if (event.key === 'Enter') onConfirm(value);
        }}
        className={`mt-4 ${INPUT_CLASS}`}
      />
      <div className="mt-6 flex flex-wrap justify-end gap-2">
        <Button look="plain" onClick={onCancel}>
          {t('common.cancel')}
        </Button>
        <Button disabled={!value.trim()} onClick={() => onConfirm(value)}>
          {t('common.confirm')}
        </Button>
      </div>
    </>
  );
}
