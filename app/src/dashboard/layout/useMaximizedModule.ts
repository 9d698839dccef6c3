import { useRef, useState } from 'react';
import { useModal } from '../../hooks/useModal';
import { useStableFunctions } from '../../hooks/useStableFunctions';
import type { ModuleId } from '../../records/layout/layoutItems';
import { useModuleFullscreenToggle } from '../../ui/useModuleFullscreenToggle';

/** The module that fills the window, if any. `MaximizedModule` renders it. */
export function useMaximizedModule() {
  const [maximizedId, setMaximizedId] = useState<ModuleId | null>(null);
  const card = useRef<HTMLElement>(null);
  const windowRef = useRef<HTMLDivElement>(null);
  // Called first, so that the browser lays out the changed page only once.
  useModal(maximizedId !== null, windowRef, () => show(null));
  const show = useModuleFullscreenToggle(maximizedId, setMaximizedId, card, windowRef);

  const { toggleModuleMaximize } = useStableFunctions({
    toggleModuleMaximize(id: ModuleId) {
      card.current = document.querySelector(`[data-dashboard-card="${id}"]`);
      show(id === maximizedId ? null : id);
    },
  });
  return { maximizedId, windowRef, toggleModuleMaximize };
}
