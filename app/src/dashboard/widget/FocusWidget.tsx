import FocusPill, { type FocusPillProps } from '../../tools/timer/FocusPill';
import { usePreferences } from '../usePreferences';

type FocusWidgetProps = Pick<FocusPillProps, 'playSound'> & Partial<FocusPillProps>;

/** The focus timer for a page or window with a single module. */
export default function FocusWidget(props: FocusWidgetProps) {
  const { clockStyle, setClockStyle, soundIntensity, setSoundIntensity, shortcuts } =
    usePreferences();
  return (
    <FocusPill
      clockStyle={clockStyle}
      setClockStyle={setClockStyle}
      soundIntensity={soundIntensity}
      setSoundIntensity={setSoundIntensity}
      shortcuts={shortcuts}
      onZenToggle={stayAsItIs}
      {...props}
      isWidgetMode
    />
  );
}

/** Such a window has no zen mode. */
const stayAsItIs = () => {};
