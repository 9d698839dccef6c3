import { useEffect, useEffectEvent, useMemo } from 'react';
import { flushSync } from 'react-dom';
import { useTranslation } from 'react-i18next';
import { useStableFunctions } from '../../hooks/useStableFunctions';
import { useStickyState } from '../../hooks/useStickyState';
import type { ReframerThought } from '../../records/reframer/reframerThought';
import { stringifyList } from '../../records/stringifyList';
import { rememberDeletion } from '../../storage/rememberDeletion';
import { stampChange } from '../../storage/tombstones';
import {
  applyThoughtOverrides,
  getPresetThoughts,
  havePresetTags,
  isPresetThoughtList,
  normalizeReframerThoughts,
} from './reframerThoughts';
import { ALL_TAGS_FILTER } from './thoughtTags';

const THOUGHTS_KEY = 'nefo-reframer-thoughts-v7';

/**
 * The stored thoughts. As long as all of them are presets with their own tags, they are shown in the page's
 * language. A translation would undo what the user has made of them.
 */
export function useReframer() {
  const { t, i18n } = useTranslation();
  const defaultTag = t('reframer.defaultTag');
  const presets = useMemo(() => getPresetThoughts(i18n.language), [i18n.language]);
  const [stored, store] = useStickyState<readonly ReframerThought[]>(presets, THOUGHTS_KEY);
  const [filter, setFilter] = useStickyState<readonly string[]>(
    [ALL_TAGS_FILTER],
    'nefo-reframer-active-tags-v2',
  );

  const translate = (list: ReframerThought[]) =>
    isPresetThoughtList(list) && havePresetTags(list)
      ? applyThoughtOverrides(list, presets, defaultTag)
      : list;
  const normalized = useMemo(
    () => normalizeReframerThoughts(stored, defaultTag),
    [stored, defaultTag],
  );
  // biome-ignore lint/correctness/useExhaustiveDependencies: the default tag changes only with the presets.
  const library = useMemo(() => translate(normalized), [normalized, presets]);

  const keep = (list: ReframerThought[]) => {
    const thoughts = translate(list);
    const isTranslated = stringifyList(thoughts) !== stringifyList(list);
    if (isTranslated || list !== normalized) store(thoughts);
    // The filter holds tags in the old language.
    if (isTranslated) setFilter([ALL_TAGS_FILTER]);
  };

  const { setThoughts } = useStableFunctions({
    setThoughts(list: readonly ReframerThought[]) {
      const next = normalizeReframerThoughts(list, defaultTag).map((thought) => {
        if (library.includes(thought)) return thought;
        const known = library.find(({ id }) => id === thought.id) ?? thought;
        return { ...thought, updatedAt: stampChange(THOUGHTS_KEY, known) };
      });
      const ids = new Set(next.map(({ id }) => id));
      flushSync(() => keep(next));
      rememberDeletion(
        THOUGHTS_KEY,
        library.filter(({ id }) => !ids.has(id)),
      );
    },
  });

  useEffect(() => {
    if (normalized.some((thought, index) => thought !== stored[index])) store(normalized);
  }, [normalized, stored, store]);

  // The translation is stored only when this window's language changes. If every change of the list
  // were translated, two windows in different languages would overwrite each other for ever.
  const keepTranslated = useEffectEvent(() => keep(normalized));
  // biome-ignore lint/correctness/useExhaustiveDependencies: each language is stored once.
  useEffect(() => keepTranslated(), [presets]);

  return { library, setThoughts, presets, filter, setFilter };
}
