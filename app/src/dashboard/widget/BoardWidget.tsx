/*
 * Connects the board to the stored preferences, without the rest of the dashboard.
 */
import type { ComponentProps } from 'react';
import PasteBoard from '../../board/PasteBoard';
import { usePreferences } from '../usePreferences';

/**
 * These are spread after the preferences, so a `darkMode` given here replaces the stored one. The
 * widget's fixed props come last and can't be replaced.
 */
type BoardWidgetProps = Pick<
  ComponentProps<typeof PasteBoard>,
  'playSound' | 'pendingFocus' | 'titleControl' | 'darkMode'
>;

/** The board for a page or window with a single module. */
export default function BoardWidget(props: BoardWidgetProps) {
  const { darkMode, compressImages, copyWithNote, shortcuts } = usePreferences();
  return (
    <PasteBoard
      darkMode={darkMode}
      compressImages={compressImages}
      copyWithNote={copyWithNote}
      shortcuts={shortcuts}
      {...props}
      isFullscreen={false}
      allowFullscreen={false}
      isWidgetMode
    />
  );
}
