/*
 * Lays out a search result in one line: its title, a badge if it is archived or completed, and the
 * detail at the far end. The title gives way first when space is short, since the other two don't
 * shrink.
 */
import { useTranslation } from 'react-i18next';
import {
  getCandidateDetailLabel,
  type ReferenceCandidate,
} from '../../records/reference/referenceCandidates';

/** The title of a search result, with a detail that tells results of the same title apart. */
export function ReferenceCandidateLabel({ item }: { item: ReferenceCandidate }) {
  const { t, i18n } = useTranslation();
  const { title, status } = item;
  // Without a detail the last span is left out. Its `title` attribute gives the full text when
  // half the width is too little.
  const detail = getCandidateDetailLabel(item, i18n.language);
  return (
    <span className="board-mention-title reference-candidate-label ph-no-capture flex min-w-0 flex-1 items-baseline gap-2 text-start">
      <span className="truncate">{title || t('pasteBoard.links.untitled')}</span>
      {(status === 'archived' || status === 'completed') && (
        <span className="reference-candidate-status shrink-0 text-hint text-muted">
          {t(`pasteBoard.links.referenceStatus.${status}`)}
        </span>
      )}
      {detail && (
        <span
          title={detail}
          className="reference-candidate-detail ms-auto max-w-1/2 shrink-0 truncate text-hint text-muted tabular-nums"
        >
          {detail}
        </span>
      )}
    </span>
  );
}
