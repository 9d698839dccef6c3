/**
 * Names that scripts, the desktop application and later modules rely on, also while only one place
 * here uses them. The check for unused code starts from this file, so that nobody removes them or
 * changes their arguments and answers by mistake.
 */
export { localDateKey } from './records/cycle/cyclePhase';
export { energyCategoryKey, energyEntryId } from './records/energy/energyCategories';
export { extractItemLinks } from './records/reference/referenceGraph';
export { shuffleWith } from './tools/energy/bingo/bingoCard';
export {
  deriveThoughtId,
  reframerLanguage,
  resolveThoughtTags,
} from './tools/reframer/reframerThoughts';
