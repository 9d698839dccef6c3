import { type ComponentProps, useEffect, useState } from 'react';
import PasteBoard from '../../board/PasteBoard';

type BoardCardProps = Omit<
  ComponentProps<typeof PasteBoard>,
  'isFullscreen' | 'onToggleFullscreen'
> & {
  /** The user has called for another module. */
  isLeft: boolean;
};

/** The board fills the window by itself, so that what plays in a card goes on. */
export default function BoardCard({ isLeft, ...props }: BoardCardProps) {
  const [isFullscreen, setFullscreen] = useState(false);
  useEffect(() => {
    if (isLeft) setFullscreen(false);
  }, [isLeft]);
  return <PasteBoard {...props} isFullscreen={isFullscreen} onToggleFullscreen={setFullscreen} />;
}
