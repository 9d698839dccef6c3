/*
 * Holds the form for a new thought, the tag picker, the list of thoughts and the way back to the
 * defaults. What is typed lives in session drafts, apart from the library, and reaches it only
 * when the form is sent. Each change passes a whole new list to `setThoughts`, which the picker
 * and the list below share. Restoring the defaults goes through a second dialog first.
 */
import { RotateCcwIcon, SparklesIcon, XIcon } from 'lucide-react';
import { type FormEvent, useId, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { useSessionDraft } from '../../../hooks/useSessionDraft';
import type { ReframerThought } from '../../../records/reframer/reframerThought';
import { parseOr } from '../../../storage/storedText';
import { Button } from '../../../ui/Button';
import { ConfirmDialog } from '../../../ui/ConfirmDialog';
import { Dialog } from '../../../ui/Dialog';
import { ModuleHeaderButton } from '../../../ui/ModuleHeaderButton';
import { ScrollArea } from '../../../ui/ScrollArea';
import { TextField } from '../../../ui/TextField';
import { createReframerThought } from '../reframerThoughts';
import { TagPicker } from './TagPicker';
import { ThoughtList } from './ThoughtList';

/**
 * What the parts of the dialog share to change the library. `setThoughts` takes the complete list,
 * so a caller has to include the thoughts it wants to keep.
 */
export type Library = {
  thoughts: readonly ReframerThought[];
  setThoughts: (thoughts: readonly ReframerThought[]) => void;
};

type ReframerLibraryModalProps = Library & {
  isOpen: boolean;
  onClose: () => void;
  defaultThoughts: readonly ReframerThought[];
};

/** The dialog in which users write their own thoughts. Closing it keeps what was typed. */
export function ReframerLibraryModal({
  isOpen,
  onClose,
  thoughts,
  setThoughts,
  defaultThoughts,
}: ReframerLibraryModalProps) {
  const { t } = useTranslation();
  // Makes the ids below unique on the page; they tie the headings to their sections and the button
  // to its form.
  const id = useId();
  const defaultTag = t('reframer.defaultTag');
  const [neg, setNeg] = useSessionDraft('nefo-reframer-draft:neg');
  const [pos, setPos] = useSessionDraft('nefo-reframer-draft:pos');
  const [chosen, keepChosen] = useSessionDraft('nefo-reframer-draft:tags');
  // Without a usable draft the default tag is selected. An empty list stays empty, since `??`
  // replaces only null and undefined, so the user can also deselect the last tag.
  const selected = parseOr<readonly string[] | null>(chosen, null) ?? [defaultTag];
  // A draft holds text, so the list is kept as JSON and parsed again at each render.
  const select = (tags: readonly string[]) => keepChosen(JSON.stringify(tags));
  const [newTag, setNewTag] = useSessionDraft('nefo-reframer-draft:new-tag');
  // Held here and not in the picker. Closing the dialog does not reset it.
  const [isEditing, setEditing] = useState(false);
  const [isAsking, ask] = useState(false);

  const add = (event: FormEvent) => {
    // Otherwise the browser would send the form itself and load the page anew.
    event.preventDefault();
    const thought = createReframerThought({ neg, pos, tags: [...selected] }, defaultTag);
    // If no thought could be made, the library and the drafts stay as they are, and nothing typed
    // is lost.
    if (!thought) return;
    setThoughts([...thoughts, thought]);
    // The drafts would outlive the dialog, so they are emptied once the thought has been handed
    // over. The tags then start again with the default one.
    setNeg('');
    setPos('');
    keepChosen('');
  };

  const restoreDefaults = () => {
    ask(false);
    // Replaces the whole library, including the user's own thoughts, which is why `isAsking` comes
    // first.
    setThoughts(defaultThoughts);
  };

  // The tag picker stands outside the form, so Enter in its field does not send the thought. The
  // submit button is outside too and reaches the form by its id.
  return (
    <>
      <Dialog
        isOpen={isOpen}
        onClose={onClose}
        closesOnEscape={false}
        aria-labelledby={`${id}-title`}
        className="flex max-h-[85dvh] max-w-2xl flex-col overflow-hidden p-0"
      >
        <header className="flex items-center gap-2 py-4 ps-6 pe-4">
          <SparklesIcon aria-hidden className="size-4.5 text-clay" />
          <h2 id={`${id}-title`} className="me-auto font-semibold text-body">
            {t('reframer.title')}
          </h2>
          <ModuleHeaderButton title={t('common.close')} onClick={onClose}>
            <XIcon />
          </ModuleHeaderButton>
        </header>
        <ScrollArea className="min-h-0 px-6 pb-6">
          <section aria-labelledby={`${id}-add`} className="rounded-inner border border-line p-4">
            <h3 id={`${id}-add`} className="mb-4 font-semibold text-body">
              {t('reframer.addPerspective')}
            </h3>
            <form id={`${id}-form`} onSubmit={add} className="grid gap-3">
              <TextField
                label={t('reframer.oldThought')}
                placeholder={t('reframer.autoThoughtPlaceholder')}
                value={neg}
                onChange={({ target }) => setNeg(target.value)}
              />
              <TextField
                label={t('reframer.newPerspective')}
                placeholder={t('reframer.empoweredReframePlaceholder')}
                value={pos}
                onChange={({ target }) => setPos(target.value)}
              />
            </form>
            <TagPicker
              thoughts={thoughts}
              setThoughts={setThoughts}
              selected={selected}
              select={select}
              newTag={newTag}
              setNewTag={setNewTag}
              isEditing={isEditing}
              setEditing={setEditing}
            />
            <Button
              type="submit"
              form={`${id}-form`}
              disabled={!neg.trim() || !pos.trim()}
              className="mt-4 w-full"
            >
              {t('reframer.addToLibrary')}
            </Button>
          </section>
          <ThoughtList thoughts={thoughts} setThoughts={setThoughts} />
        </ScrollArea>
        <footer className="border-line border-t px-6 py-3">
          <ModuleHeaderButton className="-ms-2" onClick={() => ask(true)}>
            <RotateCcwIcon />
            {t('reframer.resetDefault')}
          </ModuleHeaderButton>
        </footer>
      </Dialog>
      <ConfirmDialog
        isOpen={isAsking}
        title={t('reframer.resetDefault')}
        message={t('reframer.resetConfirm')}
        onConfirm={restoreDefaults}
        onCancel={() => ask(false)}
        isDanger
      />
    </>
  );
}
