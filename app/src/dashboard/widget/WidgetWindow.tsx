import type { ReactNode } from 'react';
import { useWidgetWindow } from './useWidgetWindow';

type WidgetWindowProps = {
  id: string | null;
  type: string;
  /** Whether the window fades out. The desktop application hides it a moment later. */
  isLeaving: boolean;
  children: ReactNode;
};

/** The frameless window around a module, with the areas for moving it and its animations. */
export function WidgetWindow({ id, type, isLeaving, children }: WidgetWindowProps) {
  const { isFullscreen, isTransitioning, areButtonsShown } = useWidgetWindow(id);
  return (
    <div
      className={`widget-shell relative h-screen w-screen overflow-hidden [&_[class*=shadow-]]:shadow-none ${isTransitioning ? 'widget-fullscreen-transitioning' : ''}`}
    >
      {!isFullscreen && !isTransitioning && (
        <div className={`${DRAGS_WINDOW} absolute inset-x-0 top-0 h-7`} />
      )}
      <div
        className={`widget-stage ${HOLDS_CONTROLS} ${MOVES} relative isolate size-full starting:translate-y-1 starting:scale-[0.992] starting:opacity-0 ${
          isLeaving
            ? 'translate-y-1 scale-[0.992] opacity-0'
            : isTransitioning
              ? 'scale-[0.994] opacity-[0.985]'
              : ''
        }`}
      >
        {children}
      </div>
      {/* Previews of linked cards and tasks open in this element, as large as the module. */}
      <div
        data-board-reference-host=""
        data-reference-scope={type}
        className={`reference-preview-host widget-reference-preview-host ${HOLDS_CONTROLS} pointer-events-none absolute inset-0 isolate overflow-hidden rounded-[18px]`}
      />
      {areButtonsShown && (
        <div className={`${DRAGS_WINDOW} absolute inset-x-0 top-0 h-9`}>
          <WidgetDragBar visible />
        </div>
      )}
    </div>
  );
}

/** Starts one frame ahead, since the first frame would not differ yet while the user waits. */
const MOVES = 'transition-[opacity,translate,scale] delay-[-16ms]';
const DRAGS_WINDOW = 'cursor-grab [-webkit-app-region:drag]';
/** Controls that lie over the strip for moving the window could otherwise not be pressed. */
const HOLDS_CONTROLS = '[&_:is(a,button,input,textarea)]:[-webkit-app-region:no-drag]';

/** The background of the window's own buttons. */
export function WidgetDragBar({ visible }: { visible: boolean }) {
  return (
    <div
      className={`pointer-events-none h-9 border-black/10 border-b bg-[#f6f7f8]/95 transition-opacity ease-out starting:opacity-0 dark:border-white/10 dark:bg-slate-800/80 ${visible ? '' : 'opacity-0'}`}
    />
  );
}
