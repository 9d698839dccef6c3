import { type ComponentProps, type RefObject, useImperativeHandle, useState } from 'react';
import { flushSync } from 'react-dom';
import PasteBoard from '../../board/PasteBoard';

type BoardCardProps = Omit<
  ComponentProps<typeof PasteBoard>,
  'isFullscreen' | 'onToggleFullscreen'
> & {
  /** Takes the board out of the way of other modules. */
  leaveBoardRef: RefObject<(() => void) | null>;
};

/** The board fills the window by itself, so that what plays in a card goes on. */
export default function PasteBoardCard({ leaveBoardRef, ...props }: BoardCardProps) {
  const [isFullscreen, setFullscreen] = useState(false);
  useImperativeHandle(leaveBoardRef, () => () => flushSync(() => setFullscreen(false)), []);
  return <PasteBoard {...props} isFullscreen={isFullscreen} onToggleFullscreen={setFullscreen} />;
}
