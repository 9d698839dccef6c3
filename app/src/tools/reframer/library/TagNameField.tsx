import { flushSync } from 'react-dom';
import { useTranslation } from 'react-i18next';
import { useNameDraft } from '../../../hooks/useNameDraft';
import { usePageLeave } from '../../../hooks/usePageLeave';
import { InlineField } from '../../../ui/InlineField';

type TagNameFieldProps = { tag: string; onSave: (name: string) => void; onClose: () => void };

/** Saves the name when it is closed, whether by a key or by a press that ends all renaming. */
export function TagNameField({ tag, onSave, onClose }: TagNameFieldProps) {
  const { t } = useTranslation();
  const [name, setName] = useNameDraft(`nefo-reframer-draft:tag:${tag}`, tag);
  usePageLeave(() => {
    // Forgets the draft.
    setName(tag);
    onSave(name.trim());
  });
  return (
    <InlineField
      autoFocus
      value={name}
      aria-label={t('reframer.renameTagPrompt')}
      onChange={({ target }) => setName(target.value)}
      onBlur={onClose}
      onKeyDown={({ key }) => {
        if (key === 'Escape') flushSync(() => setName(tag));
        if (key === 'Enter' || key === 'Escape') onClose();
      }}
      style={{ width: `${Math.max(4, name.length + 2)}ch` }}
    />
  );
}
