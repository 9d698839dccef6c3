import { useStickyState } from '../../hooks/useStickyState';
import { useSound } from '../../services/useSound';
import BreathOrb from '../../tools/breath/BreathOrb';
import type { ModuleProps } from '../../ui/moduleProps';

/** The orb silences all that it hears through, so it has a sound player of its own. */
export default function BreathCard({ titleControl }: Pick<ModuleProps, 'titleControl'>) {
  const [isMuted] = useStickyState(false, 'nefo-muted');
  return <BreathOrb playSound={useSound(isMuted, 'playback')} titleControl={titleControl} />;
}
