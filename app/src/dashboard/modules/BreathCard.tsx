import { useStickyState } from '../../hooks/useStickyState';
import { useSound } from '../../services/useSound';
import BreathOrb from '../../tools/breath/BreathOrb';
import type { ModuleProps } from '../../ui/moduleProps';

/** A sound player of its own, since the orb stops all sounds of its player. */
export default function BreathCard({ titleControl }: Pick<ModuleProps, 'titleControl'>) {
  const [isMuted] = useStickyState(false, 'nefo-muted');
  return <BreathOrb playSound={useSound(isMuted, 'playback')} titleControl={titleControl} />;
}
