/*
 * Asks before a tag is removed from the library, and sorts the thoughts that carry it by whether
 * they have another tag. Confirming drops those without one, while the extra button keeps them.
 * Both ways go through `removeTag`, which stores the list, then reports the deletion and closes.
 */
import { useTranslation } from 'react-i18next';
import type { ReframerThought } from '../../../records/reframer/reframerThought';
import { Button } from '../../../ui/Button';
import { ConfirmDialog } from '../../../ui/ConfirmDialog';
import { replaceTag } from '../thoughtTags';
import type { Library } from './ReframerLibraryModal';

type DeleteTagDialogProps = Library & {
  tag: string;
  onClose: () => void;
  onDeleted: () => void;
};

/** Deletes a tag. If some thoughts have no other tag, it asks whether to delete them too. */
export function DeleteTagDialog({
  tag,
  thoughts,
  setThoughts,
  onClose,
  onDeleted,
}: DeleteTagDialogProps) {
  const { t } = useTranslation();
  const carriers = thoughts.filter(({ tags }) => tags.includes(tag));
  // For "Work", a thought with just that tag is an orphan; one with "Work" and "Home" only loses a
  // tag.
  const orphans = carriers.filter(({ tags }) => tags.every((one) => one === tag));
  const hasOrphans = orphans.length > 0;

  // `from` decides what happens to the orphans: they are deleted if the caller has filtered them
  // out, and kept otherwise.
  const removeTag = (from: readonly ReframerThought[]) => {
    // `setThoughts` gives the default tag to thoughts without any.
    setThoughts(replaceTag(from, tag, []));
    onDeleted();
    onClose();
  };

  return (
    <ConfirmDialog
      isOpen
      title={t('reframer.deleteTagConfirmTitle')}
      message={
        hasOrphans
          ? t('reframer.deleteTagOrphanWarning', { count: orphans.length })
          : t('reframer.deleteTagSimpleConfirm', { count: carriers.length })
      }
      confirmText={t(hasOrphans ? 'reframer.deleteThoughtsAction' : 'common.delete')}
      onConfirm={() => removeTag(thoughts.filter((thought) => !orphans.includes(thought)))}
      onCancel={onClose}
      isDanger
    >
      {hasOrphans && (
        <Button className="w-full" onClick={() => removeTag(thoughts)}>
          {t('reframer.moveToDefaultAction')}
        </Button>
      )}
    </ConfirmDialog>
  );
}
