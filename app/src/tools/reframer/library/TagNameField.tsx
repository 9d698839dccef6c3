import { useTranslation } from 'react-i18next';
import { useNameDraft } from '../../../hooks/useNameDraft';
import { InlineField } from '../../../ui/InlineField';

type TagNameFieldProps = { tag: string; onSave: (name: string) => void };

export function TagNameField({ tag, onSave }: TagNameFieldProps) {
  const { t } = useTranslation();
  const [name, setName] = useNameDraft(`nefo-reframer-draft:tag:${tag}`, tag);
  const save = (next: string) => {
    // Forgets the draft.
    setName(tag);
    onSave(next);
  };
  return (
    <InlineField
      autoFocus
      value={name}
      aria-label={t('reframer.renameTagPrompt')}
      onChange={({ target }) => setName(target.value)}
      onBlur={() => save(name.trim())}
      onKeyDown={({ key }) => {
        if (key === 'Enter') save(name.trim());
        if (key === 'Escape') save(tag);
      }}
      style={{ width: `${Math.max(4, name.length + 2)}ch` }}
    />
  );
}
