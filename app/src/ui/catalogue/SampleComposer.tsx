/*
 * Shows a text field that grows with its draft, between two buttons' worth of shared classes and a
 * form that sends nothing.
 */
import { ImageIcon, PlusIcon } from 'lucide-react';
import { useRef, useState } from 'react';
import { composerFormClass, composerSendButtonClass } from '../ComposerInput';
import { useAutosizeTextarea } from '../useAutosizeTextarea';
import type { Samples } from './samples';

/** A composer with buttons of its own, built from the shared classes. */
export function SampleComposer({ texts }: { texts: Samples }) {
  // The draft is held in state because its changes are also what makes the hook below measure the
  // field again.
  const [draft, setDraft] = useState('');
  const field = useRef<HTMLTextAreaElement>(null);
  useAutosizeTextarea(draft, field);
  // Without `preventDefault`, submitting would load the page anew. The draft stays in the field,
  // and the picture button has the type "button" so that it does not submit.
  return (
    <form className={composerFormClass} onSubmit={(event) => event.preventDefault()}>
      <textarea
        ref={field}
        rows={1}
        value={draft}
        onChange={(event) => setDraft(event.target.value)}
        placeholder={texts.paste}
        className="composer-field max-h-none"
      />
      <button
        type="button"
        aria-label={texts.picture}
        className={`${composerSendButtonClass} bg-transparent text-muted`}
      >
        <ImageIcon className="size-4" />
      </button>
      <button type="submit" aria-label={texts.add} className={composerSendButtonClass}>
        <PlusIcon className="size-4" />
      </button>
    </form>
  );
}
