import { CircleAlertIcon, CircleCheckIcon, InfoIcon, TriangleAlertIcon, XIcon } from 'lucide-react';
import { useEffect, useEffectEvent, useRef, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { ModuleHeaderButton } from './ModuleHeaderButton';
import { Overlay } from './Overlay';

type ToastProps = {
  message: string;
  type?: keyof typeof LOOKS;
  duration?: number;
  onClose: () => void;
  /** Undoes the change that the message describes. */
  onUndo?: () => void;
  /** A button that helps the user to solve the problem. */
  action?: { label: string; run: () => void };
};

/** A message that disappears by itself, but not while it is hovered or focused. */
export function Toast(props: ToastProps) {
  // A new key makes each message a new toast with its full time, even while the last one disappears.
  return <OneToast key={props.message} {...props} />;
}

function OneToast({
  message,
  type = 'info',
  onUndo,
  action,
  duration = onUndo || action ? 5000 : 3000,
  onClose,
}: ToastProps) {
  const { t } = useTranslation();
  const offer = action ?? (onUndo && { label: t('common.undo'), run: onUndo });
  const [held, hold] = useState(false);
  const [leaving, leave] = useState(false);
  const cameFrom = useRef<HTMLElement>(null);
  const { Icon, color } = LOOKS[type] ?? LOOKS.info;

  const goOn = useEffectEvent(() => (leaving ? onClose() : leave(true)));
  useEffect(() => {
    if (held && !leaving) return;
    const timer = setTimeout(goOn, leaving ? LEAVING_MS : duration);
    return () => clearTimeout(timer);
  }, [held, leaving, duration]);

  const close = () => {
    leave(true);
    cameFrom.current?.focus({ preventScroll: true });
  };

  return (
    <Overlay
      place={PLACE}
      inert={leaving}
      // A text that is being written keeps the caret, as the message may come up where the user was about to press.
      onMouseDownCapture={(event) => event.preventDefault()}
      onPointerEnter={() => hold(true)}
      onPointerLeave={() => hold(false)}
      onFocus={({ currentTarget, relatedTarget }) => {
        hold(true);
        if (!currentTarget.contains(relatedTarget)) {
          cameFrom.current = relatedTarget as HTMLElement | null;
        }
      }}
      onBlur={() => hold(false)}
      className={`pointer-events-auto flex max-w-[min(32rem,100%)] items-center gap-1 rounded-inner border border-line bg-raised p-2 ps-4 text-ink text-note shadow-popover transition-[opacity,translate] duration-300 motion-reduce:transition-none ${
        leaving
          ? '-translate-y-4 opacity-0 ease-leave'
          : 'starting:-translate-y-4 starting:opacity-0'
      }`}
    >
      <Icon className={`size-4.5 shrink-0 ${color}`} />
      <span className="min-w-0 px-2 wrap-anywhere">{message}</span>
      {offer && (
        <ModuleHeaderButton
          active
          className="px-3"
          onClick={() => {
            close();
            offer.run();
          }}
        >
          {offer.label}
        </ModuleHeaderButton>
      )}
      <ModuleHeaderButton aria-label={t('common.close')} onClick={close}>
        <XIcon />
      </ModuleHeaderButton>
    </Overlay>
  );
}

const LEAVING_MS = 300;

const LOOKS = {
  success: { Icon: CircleCheckIcon, color: 'text-success' },
  error: { Icon: CircleAlertIcon, color: 'text-danger' },
  warning: { Icon: TriangleAlertIcon, color: 'text-warning' },
  info: { Icon: InfoIcon, color: 'text-accent' },
};

// The container of all toasts. It is added before the first one, since a screen reader announces
// only what appears inside a live region that it already knows.
const PLACE = document.createElement('div');
PLACE.ariaLive = 'polite';
PLACE.dataset.overDialogs = '';
PLACE.className =
  'pointer-events-none fixed inset-x-4 top-6 z-(--layer-toast) flex flex-col items-center gap-2';
document.body.append(PLACE);
