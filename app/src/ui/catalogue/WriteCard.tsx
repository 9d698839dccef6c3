/*
 * Gathers the fields for typing in one card. The mail and search fields are controlled by state
 * here, while the others start from a default value and keep their own text.
 */
import { useState } from 'react';
import { Card } from '../Card';
import { CardHeader } from '../CardHeader';
import { InlineField } from '../InlineField';
import { SearchField } from '../SearchField';
import { TextField } from '../TextField';
import { SampleComposer } from './SampleComposer';
import type { Samples } from './samples';

export function WriteCard({ texts }: { texts: Samples }) {
  // `texts` gives only the first value; later changes of it don't overwrite what was typed.
  const [mail, setMail] = useState(texts.mailValue);
  const [search, setSearch] = useState(texts.draft);
  const complete = /@.+\../.test(mail);
  return (
    <Card>
      <CardHeader title={<InlineField aria-label={texts.name} defaultValue={texts.write} />} />
      <div className="grid gap-5 @md:grid-cols-2">
        <TextField label={texts.name} placeholder={texts.namePlaceholder} hint={texts.nameHint} />
        <TextField
          label={texts.mail}
          type="email"
          value={mail}
          onChange={(event) => setMail(event.target.value)}
          error={!complete && texts.mailError}
        />
        <TextField label={texts.name} defaultValue={texts.long} />
        <TextField label={texts.name} defaultValue={texts.locked} disabled />
      </div>
      <div className="mt-6 flex flex-col gap-5">
        <SearchField value={search} onChange={setSearch} placeholder={texts.search} />
        <SampleComposer texts={texts} />
      </div>
    </Card>
  );
}
