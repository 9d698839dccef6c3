/*
 * Shows what stands in for content that is loading or absent: progress bars, an empty state and a
 * skeleton. It keeps no state.
 */
import { Button } from '../Button';
import { Card } from '../Card';
import { CardHeader } from '../CardHeader';
import { ComponentSkeleton } from '../ComponentSkeleton';
import { EmptyState } from '../EmptyState';
import { ProgressBar } from '../ProgressBar';
import type { Samples } from './samples';

export function WaitCard({ texts }: { texts: Samples }) {
  // The first two bars have fixed values, 0.72 and 0.46, while the third gets only a label. The
  // skeleton stands outside the card, in a box with a minimum height of its own.
  return (
    <div className="grid gap-4 sm:grid-cols-2 sm:gap-6">
      <Card>
        <CardHeader title={texts.wait} />
        <div className="flex flex-col gap-5">
          <ProgressBar label={texts.level} value={0.72} className="text-clay" />
          <ProgressBar label={texts.level} value={0.46} />
          <ProgressBar label={texts.saving} />
        </div>
        <EmptyState title={texts.empty} hint={texts.emptyHint}>
          <Button look="plain">{texts.first}</Button>
        </EmptyState>
      </Card>
      <div className="min-h-60">
        <ComponentSkeleton />
      </div>
    </div>
  );
}
