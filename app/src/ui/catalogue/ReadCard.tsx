/*
 * Shows the parts that are only read: badges, status and link icons, a scrolling text and
 * collapsible sections. Apart from the copy button, whose state is kept here, the content comes
 * straight from `texts` and the two constant lists.
 */
import { useState } from 'react';
import { Badge } from '../Badge';
import { Card } from '../Card';
import { CardHeader } from '../CardHeader';
import { Collapsible } from '../Collapsible';
import { CopyStatusIcon } from '../CopyStatusIcon';
import { LinkIcon } from '../LinkIcon';
import { ModuleHeaderButton } from '../ModuleHeaderButton';
import { ScrollArea } from '../ScrollArea';
import type { Samples } from './samples';

/**
 * The index of a tone also picks its label, so `texts.badges` must keep this order: 'success' at
 * index 2 gets `texts.badges[2]`.
 */
const TONES = ['accent', 'clay', 'success', 'warning', 'danger', 'neutral'] as const;
/**
 * Each address has a different scheme or host for `LinkIcon` to tell apart. They also serve as
 * React keys and so must differ.
 */
const LINKS = ['https://a.example', 'mailto:a@b', 'tel:1', 'vovazudid:1', 'notion://a', 'other:1'];

export function ReadCard({ texts }: { texts: Samples }) {
  // Each press flips this, so both icons can be seen in turn; nothing is written to the clipboard.
  const [copied, setCopied] = useState(false);
  return (
    <Card>
      <CardHeader title={texts.read}>
        <ModuleHeaderButton title={texts.copy} onClick={() => setCopied(!copied)}>
          <CopyStatusIcon success={copied} />
        </ModuleHeaderButton>
      </CardHeader>
      <div className="mb-4 flex flex-wrap items-center gap-2">
        {TONES.map((tone, index) => (
          <Badge key={tone} tone={tone}>
            {texts.badges[index]}
          </Badge>
        ))}
        <span className="ms-auto flex gap-2 text-muted">
          <CopyStatusIcon success={false} />
          <CopyStatusIcon success />
          {LINKS.map((url) => (
            <LinkIcon key={url} url={url} />
          ))}
        </span>
      </div>
      <ScrollArea
        tabIndex={0}
        role="region"
        aria-label={texts.read}
        className="max-h-28 rounded-control bg-sunken p-4 text-muted"
      >
        {texts.long.repeat(6)}
      </ScrollArea>
      <Collapsible label={texts.why} className="mt-2" open>
        {texts.because}
      </Collapsible>
      <Collapsible label={texts.why}>{texts.because}</Collapsible>
    </Card>
  );
}
