import { useRef, useState } from 'react';
import { useModal } from '../../hooks/useModal';
import { useStableFunctions } from '../../hooks/useStableFunctions';
import type { ModuleId } from '../../records/layout/layoutItems';
import { useModuleFullscreenToggle } from '../../ui/useModuleFullscreenToggle';

/** Which module fills the window, if any. `MaximizedModule` shows it. */
export function useMaximizedModule() {
  const [maximizedId, setMaximizedId] = useState<ModuleId | null>(null);
  const card = useRef<HTMLElement>(null);
  const windowRef = useRef<HTMLDivElement>(null);
  // First, so that the browser looks at the changed page only once.
  useModal(maximizedId !== null, windowRef);
  const show = useModuleFullscreenToggle(maximizedId, setMaximizedId, card, windowRef);

  const { toggleModuleMaximize } = useStableFunctions({
    toggleModuleMaximize(id: ModuleId) {
      card.current = document.querySelector(`[data-dashboard-card="${id}"]`);
      show(id === maximizedId ? null : id);
    },
  });
  return { maximizedId, windowRef, toggleModuleMaximize };
}
