import {
  CircleQuestionMarkIcon,
  LayoutGridIcon,
  LifeBuoyIcon,
  MoonIcon,
  Volume2Icon,
  VolumeXIcon,
} from 'lucide-react';
import { type MouseEvent, memo, type PointerEvent, type ReactNode, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { NavigationButton } from './NavigationButton';

type NavigationProps = NavigationControlsProps & {
  /** Shows only the help button, in the corner of the window, until the pointer is on it. */
  autoHide: boolean;
  /** The result of the last sync. Missing without an account. */
  syncStatus?: ReactNode;
  /** The user's level. */
  level: ReactNode;
  onHelp: () => void;
};

/** The bar with buttons at the lower edge of the dashboard. */
export function Navigation({ autoHide, syncStatus, level, onHelp, ...controls }: NavigationProps) {
  const { t } = useTranslation();
  const { isZen, isLayoutPopoverOpen } = controls;
  const [isPointed, setPointed] = useState(false);
  const [isFocused, setFocused] = useState(false);
  const isCollapsed = autoHide && !isPointed && !isFocused && !isLayoutPopoverOpen;

  const point = ({ pointerType, type }: PointerEvent) => {
    if (pointerType !== 'touch') setPointed(type === 'pointerenter');
  };
  const expandByTouch = (event: MouseEvent<HTMLElement>) => {
    if (!isCollapsed || (event.nativeEvent as globalThis.PointerEvent).pointerType !== 'touch')
      return;
    // A finger can't hover, so its first press only shows the hidden buttons.
    event.stopPropagation();
    event.currentTarget.focus();
    setFocused(true);
  };

  return (
    <nav
      aria-label="Tavrin"
      // Safari does not focus a pressed button but this element, so the bar still notices the focus.
      tabIndex={-1}
      inert={isZen}
      onPointerEnter={point}
      onPointerLeave={point}
      onFocus={({ target }) => target.matches(':focus-visible') && setFocused(true)}
      onBlur={({ currentTarget, relatedTarget }) => {
        if (!currentTarget.contains(relatedTarget)) setFocused(false);
      }}
      onClickCapture={expandByTouch}
      className={`fixed bottom-6 z-(--layer-navigation) flex w-max max-w-[calc(100vw-1rem)] rounded-full border transition-[left,translate,opacity,padding,background-color,border-color,box-shadow] duration-700 ease-out motion-reduce:transition-none ${
        autoHide ? 'left-6' : 'left-1/2 -translate-x-1/2'
      } ${isZen ? 'translate-y-[200%] opacity-0' : ''} ${
        isCollapsed ? 'border-transparent' : 'border-line bg-raised p-1.5 shadow-popover'
      }`}
    >
      <NavigationButton icon={CircleQuestionMarkIcon} title={t('nav.help')} onClick={onHelp} />
      <div
        className={`grid transition-[grid-template-columns,opacity] duration-700 ease-out motion-reduce:transition-none ${
          isCollapsed ? 'grid-cols-[0fr] overflow-clip opacity-0' : 'grid-cols-[1fr]'
        }`}
      >
        <div className="flex min-w-0 items-center">
          {syncStatus}
          {level}
          <NavigationControls {...controls} />
        </div>
      </div>
    </nav>
  );
}

type NavigationControlsProps = {
  isZen: boolean;
  /** Missing if zen mode is not offered. */
  switchZen?: (isZen: boolean) => void;
  isMuted: boolean;
  setMuted: (isMuted: boolean) => void;
  isLayoutPopoverOpen: boolean;
  setLayoutPopoverOpen: (isOpen: boolean) => void;
  /** Missing if the user has turned the first aid off. */
  onStuck?: () => void;
};

const NavigationControls = memo(function NavigationControls({
  isZen,
  switchZen,
  isMuted,
  setMuted,
  isLayoutPopoverOpen,
  setLayoutPopoverOpen,
  onStuck,
}: NavigationControlsProps) {
  const { t } = useTranslation();
  return (
    <>
      <Divider />
      {switchZen && (
        <NavigationButton
          icon={MoonIcon}
          title={t('nav.zenMode')}
          aria-pressed={isZen}
          onClick={() => switchZen(!isZen)}
          className="text-muted enabled:hover:text-ink max-sm:hidden"
        />
      )}
      {onStuck && <NavigationButton icon={LifeBuoyIcon} title={t('nav.sos')} onClick={onStuck} />}
      <NavigationButton
        icon={isMuted ? VolumeXIcon : Volume2Icon}
        title={t(isMuted ? 'nav.sound.unmute' : 'nav.sound.mute')}
        onClick={() => setMuted(!isMuted)}
      />
      <Divider />
      <NavigationButton
        data-layouts-button
        icon={LayoutGridIcon}
        title={t('nav.layout')}
        aria-expanded={isLayoutPopoverOpen}
        onClick={() => setLayoutPopoverOpen(!isLayoutPopoverOpen)}
      />
    </>
  );
});

function Divider() {
  return <span aria-hidden="true" className="mx-1.5 h-5 w-px shrink-0 bg-line-strong" />;
}
