/*
 * Shows the rotation of thoughts with a tag menu and a button for the library dialog under it. The
 * thoughts and the filter come from `useReframer`; the tags, the chosen ones and the matching
 * thoughts are worked out anew at each render. Only whether the dialog is open is held here.
 */
import { PenLineIcon } from 'lucide-react';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { ModuleHeaderButton } from '../../ui/ModuleHeaderButton';
import { ReframerLibraryModal } from './library/ReframerLibraryModal';
import { TagMenu } from './TagMenu';
import { ThoughtRotation } from './ThoughtRotation';
import { getChosenTags, getTags } from './thoughtTags';
import { useReframer } from './useReframer';

/** Shows one harsh thought after another, each with a kinder one beside it. */
export default function CognitiveReframer() {
  const { t, i18n } = useTranslation();
  const { library, setThoughts, presets, filter, setFilter } = useReframer();
  const [isOpen, setOpen] = useState(false);

  // An empty library shows the presets, but the dialog still gets `library` itself, so there it
  // stays empty.
  const shown = library.length ? library : presets;
  const tags = getTags(shown);
  const chosen = getChosenTags(filter, tags);
  // One common tag is enough. With no chosen tag nothing matches, and the rotation below then
  // falls back to all of `shown`.
  const matching = shown.filter((thought) => thought.tags.some((tag) => chosen.includes(tag)));

  return (
    <div className="hover-area relative mt-3">
      <ThoughtRotation
        // A new key makes the rotation start again at the first thought.
        key={[i18n.language, ...chosen].join()}
        thoughts={matching.length ? matching : shown}
      />
      <div className="quiet -ms-2 flex [@media(hover:hover)]:absolute [@media(hover:hover)]:top-full">
        <TagMenu tags={tags} chosen={chosen} filter={filter} setFilter={setFilter} />
        <ModuleHeaderButton
          title={t('reframer.editLibrary')}
          aria-label={t('reframer.edit')}
          onClick={() => setOpen(true)}
        >
          <PenLineIcon />
          {t('reframer.edit')}
        </ModuleHeaderButton>
      </div>
      <ReframerLibraryModal
        isOpen={isOpen}
        onClose={() => setOpen(false)}
        thoughts={library}
        setThoughts={setThoughts}
        defaultThoughts={presets}
      />
    </div>
  );
}
