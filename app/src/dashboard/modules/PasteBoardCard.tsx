import { type ComponentProps, type RefObject, useImperativeHandle, useState } from 'react';
import { flushSync } from 'react-dom';
import PasteBoard from '../../board/PasteBoard';

type PasteBoardCardProps = Omit<
  ComponentProps<typeof PasteBoard>,
  'isFullscreen' | 'onToggleFullscreen'
> & {
  /** Ends the board's full screen, so that another module can be shown. */
  leaveBoardRef: RefObject<(() => void) | null>;
};

/** The board fills the window without a second instance, so that media in its cards go on playing. */
export default function PasteBoardCard({ leaveBoardRef, ...props }: PasteBoardCardProps) {
  const [isFullscreen, setFullscreen] = useState(false);
  useImperativeHandle(leaveBoardRef, () => () => flushSync(() => setFullscreen(false)), []);
  return <PasteBoard {...props} isFullscreen={isFullscreen} onToggleFullscreen={setFullscreen} />;
}
