import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { InlineField } from '../../../ui/InlineField';

type TagNameFieldProps = { tag: string; onSave: (name: string) => void };

export function TagNameField({ tag, onSave }: TagNameFieldProps) {
  const { t } = useTranslation();
  const [name, setName] = useState(tag);
  return (
    <InlineField
      autoFocus
      value={name}
      aria-label={t('reframer.renameTagPrompt')}
      onChange={({ target }) => setName(target.value)}
      onBlur={() => onSave(name.trim())}
      onKeyDown={({ key }) => {
        if (key === 'Enter') onSave(name.trim());
        if (key === 'Escape') onSave(tag);
      }}
      style={{ width: `${Math.max(4, name.length + 2)}ch` }}
    />
  );
}
