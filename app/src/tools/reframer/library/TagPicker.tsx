/*
 * Shows the tags as chips in two modes: outside editing a press puts a tag on the next thought or
 * takes it off, and during editing a press opens a rename field or the delete dialog. The list of
 * chips is not stored but worked out at each render from the library's thoughts and the current
 * selection. For that reason a rename or deletion has to change both, as an old name left in
 * either one would bring its chip back. The selection, the text for a new tag and the mode belong
 * to the caller.
 */
import { PlusIcon, XIcon } from 'lucide-react';
import { useId, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Chip } from '../../../ui/Chip';
import { ModuleHeaderButton } from '../../../ui/ModuleHeaderButton';
import { getTags, replaceTag } from '../thoughtTags';
import { DeleteTagDialog } from './DeleteTagDialog';
import type { Library } from './ReframerLibraryModal';
import { TagNameField } from './TagNameField';
import './wiggle.css';

type TagPickerProps = Library & {
  /** The tags that the next thought will have. */
  selected: readonly string[];
  /**
   * Takes the whole new selection, not a single tag.
   */
  select: (tags: readonly string[]) => void;
  /**
   * The text as typed. addTag trims it before use.
   */
  newTag: string;
  setNewTag: (name: string) => void;
  /** The user renames and deletes tags instead of choosing them. */
  isEditing: boolean;
  setEditing: (isEditing: boolean) => void;
};

export function TagPicker({
  thoughts,
  setThoughts,
  selected,
  select,
  newTag,
  setNewTag,
  isEditing,
  setEditing,
}: TagPickerProps) {
  const { t } = useTranslation();
  const id = useId();
  // The tag whose chip is replaced by a name field, or null.
  const [renamed, setRenamed] = useState<string | null>(null);
  const [doomed, setDoomed] = useState<string | null>(null);
  // Selected tags are added because a new tag may not belong to a thought yet. With Work and Rest
  // in the library and Rest and Home selected, the chips are Work, Rest, Home.
  const tags = [...new Set([...getTags(thoughts), ...selected])];
  const editLabel = t(isEditing ? 'reframer.done' : 'reframer.edit');

  const toggle = (tag: string) =>
    select(selected.includes(tag) ? selected.filter((one) => one !== tag) : [...selected, tag]);

  // Runs on Enter and again when the field loses focus. After Enter has added the tag the text is
  // empty, so the second run stops at the check. A name that is already among the chips changes
  // nothing and stays in the field.
  const addTag = () => {
    const name = newTag.trim();
    if (!name || tags.includes(name)) return;
    select([...selected, name]);
    setNewTag('');
  };

  // An empty or unchanged name is ignored, which is how Escape in the name field cancels. A name
  // that another tag already has merges the two: with Work and Home selected, renaming Work to
  // Home leaves a single Home.
  const rename = (tag: string, name: string) => {
    if (!name || name === tag) return;
    setThoughts(replaceTag(thoughts, tag, [name]));
    select([...new Set(selected.map((one) => (one === tag ? name : one)))]);
  };

  return (
    <>
      <div className="mt-4 mb-1 flex items-center justify-between">
        <span id={id} className="font-medium text-note">
          {t('reframer.assignTags')}
        </span>
        <ModuleHeaderButton
          title={t('reframer.manageTags')}
          aria-label={`${t('reframer.manageTags')}: ${editLabel}`}
          active={isEditing}
          onClick={() => {
            setEditing(!isEditing);
            // Without this, a field left open would appear again the next time editing starts.
            setRenamed(null);
          }}
        >
          {editLabel}
        </ModuleHeaderButton>
      </div>
      <fieldset aria-labelledby={id} className="ph-no-capture flex flex-wrap gap-2">
        {tags.map((tag) => {
          // Thoughts without a tag fall back to this one, so it can be neither renamed nor deleted
          // here.
          const isDefault = tag === t('reframer.defaultTag');
          if (!isEditing)
            return (
              <Chip
                key={tag}
                aria-pressed={selected.includes(tag)}
                onClick={() => toggle(tag)}
                className="aria-pressed:bg-accent-soft aria-pressed:text-accent-ink"
              >
                {tag}
              </Chip>
            );
          if (tag === renamed)
            return (
              <TagNameField
                key={tag}
                tag={tag}
                onSave={(name) => rename(tag, name)}
                onClose={() => setRenamed(null)}
              />
            );
          return (
            <span key={tag} className={`relative ${isDefault ? '' : 'wiggle'}`}>
              <Chip disabled={isDefault} onClick={() => setRenamed(tag)}>
                {tag}
              </Chip>
              {!isDefault && (
                <button
                  type="button"
                  aria-label={`${t('common.delete')}: ${tag}`}
                  onClick={() => setDoomed(tag)}
                  className="touch-target absolute! -end-1.5 -top-1.5 grid size-5 place-items-center rounded-full bg-danger-solid text-white"
                >
                  <XIcon className="size-3" />
                </button>
              )}
            </span>
          );
        })}
        {!isEditing && (
          <label className="chip cursor-text border-line-strong border-dashed bg-transparent">
            <PlusIcon aria-hidden className="text-muted" />
            <input
              value={newTag}
              placeholder={t('reframer.newTagPlaceholder')}
              onChange={({ target }) => setNewTag(target.value)}
              onBlur={addTag}
              onKeyDown={({ key }) => key === 'Enter' && addTag()}
              className="field-sizing-content min-w-16 max-w-48 bg-transparent outline-hidden placeholder:text-muted coarse:text-base"
            />
          </label>
        )}
      </fieldset>
      {doomed !== null && (
        <DeleteTagDialog
          thoughts={thoughts}
          setThoughts={setThoughts}
          tag={doomed}
          onClose={() => setDoomed(null)}
          onDeleted={() => select(selected.filter((tag) => tag !== doomed))}
        />
      )}
    </>
  );
}
