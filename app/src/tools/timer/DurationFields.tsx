/*
 * Shows the inputs for editing a timer's next run, either as a number of minutes or as an end
 * time. What is typed goes into the draft as raw text through `setDraft`, while the step buttons
 * and the quick lengths hand the editor a finished choice of minutes and target. Both kinds work
 * from the same `draft`, whose `type` decides which input, labels and limits are shown. Losing the
 * focus to something outside calls `editor.leave`, so the parts inside have to keep the focus
 * within the outer element.
 */
import { MinusIcon, PlusIcon } from 'lucide-react';
import { type FocusEvent, type PointerEvent, type ReactNode, useEffect, useRef } from 'react';
import { useTranslation } from 'react-i18next';
import { useTouchDevice } from '../../hooks/useTouchDevice';
import { Chip } from '../../ui/Chip';
import { ModuleHeaderButton } from '../../ui/ModuleHeaderButton';
import { SegmentedControl } from '../../ui/SegmentedControl';
import { chooseEnd, type DurationDraft, moveChoice, typeEndTime } from './durationEditor';
import type { DurationEditor } from './useDurationEditor';

type DurationFieldsProps = { editor: DurationEditor; draft: DurationDraft; now: number };

/**
 * `SlidingRow` divides its width by four, so a length added or removed here also needs its index
 * limits and grid columns changed.
 */
const QUICK_MINUTES = [15, 30, 45, 60];

/** Fields for the length or the end of the next run, in place of the digital time. */
export function DurationFields({ editor, draft, now }: DurationFieldsProps) {
  const { t } = useTranslation();
  const isTouch = useTouchDevice();
  const { choice, setDraft, type } = editor;
  const isLength = draft.type === 'duration';
  // An empty or unreadable field counts as 1, so stepping and the button limits have a number to
  // work with while the text is being replaced.
  const minutes = Number(draft.minutes) || 1;

  // A length is moved from the typed minutes. An end time is moved from the valid choice, or from
  // the present moment if the typed text gives none.
  const step = (by: number) => {
    const from = isLength ? { minutes, target: null } : (choice ?? chooseEnd(now, now));
    type(moveChoice(from, by, Date.now()));
  };
  // In length mode, 30 becomes 30 minutes without a target. In end mode it becomes the moment
  // 1,800,000 milliseconds after `now`.
  const choose = (minutes: number) =>
    type(isLength ? { minutes, target: null } : chooseEnd(now + minutes * 60_000, now));

  const box = useRef<HTMLDivElement>(null);
  // Runs on opening, and again only if the kind of device changes, so switching between length and
  // end time does not pull the focus away from the control.
  useEffect(() => {
    // On a touch device, the keyboard would cover the buttons for common lengths.
    const target = isTouch ? box.current : box.current?.querySelector<HTMLElement>('[inputmode]');
    target?.focus();
  }, [isTouch]);

  // Shared by both inputs. The drag handlers come first, so the focus handler and classes below
  // would win over entries of the same name.
  const field = {
    ...editor.drag,
    // Selecting the old value lets the first typed digit replace it.
    onFocus: ({ target }: FocusEvent<HTMLInputElement>) => target.select(),
    className:
      'h-12 w-24 min-w-0 rounded-control bg-sunken text-center font-semibold text-3xl tabular-nums [appearance:textfield] [&::-webkit-inner-spin-button]:appearance-none',
  };
  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: these events come from the fields inside.
    <div
      // Safari does not focus a pressed button but this element, so the editor stays open.
      ref={box}
      tabIndex={-1}
      onKeyDown={editor.answerKey}
      onBlur={({ currentTarget, relatedTarget }) => {
        // React's blur event bubbles, so moves between the fields and buttons arrive here too and
        // are ignored. When the whole window loses the focus, `document.hasFocus()` is false and
        // the draft stays open. If nothing else takes the focus, `relatedTarget` is null, which
        // counts as outside.
        if (document.hasFocus() && !currentTarget.contains(relatedTarget)) editor.leave();
      }}
      className="flex flex-col items-center gap-3 outline-none"
    >
      <SegmentedControl
        label={t('focusPill.timerType')}
        value={draft.type}
        onChange={(type) => setDraft({ ...draft, type })}
        options={[
          { value: 'duration', label: t('focusPill.focusDuration') },
          { value: 'until', label: t('focusPill.focusUntil') },
        ]}
      />
      <div className="flex items-center gap-1">
        <ModuleHeaderButton
          aria-label={t(isLength ? 'focusPill.decreaseDuration' : 'focusPill.earlierFiveMinutes')}
          disabled={isLength && minutes <= 1}
          onClick={() => step(-5)}
        >
          <MinusIcon />
        </ModuleHeaderButton>
        {isLength ? (
          <input
            key="duration"
            type="number"
            inputMode="numeric"
            min={1}
            max={720}
            aria-label={t('focusPill.durationMinutes')}
            value={draft.minutes}
            onChange={({ target }) => setDraft({ ...draft, minutes: target.value })}
            {...field}
          />
        ) : (
          <input
            key="until"
            inputMode="numeric"
            maxLength={5}
            placeholder="00:00"
            aria-label={t('focusPill.endTime')}
            value={draft.end}
            onChange={({ target }) => setDraft({ ...draft, end: typeEndTime(target.value) })}
            {...field}
          />
        )}
        <ModuleHeaderButton
          aria-label={t(isLength ? 'focusPill.increaseDuration' : 'focusPill.laterFiveMinutes')}
          disabled={isLength && minutes >= 720}
          onClick={() => step(5)}
        >
          <PlusIcon />
        </ModuleHeaderButton>
      </div>
      <SlidingRow onSlide={(index) => choose(QUICK_MINUTES[index] ?? 60)}>
        {QUICK_MINUTES.map((quick) => (
          <Chip
            key={quick}
            aria-label={isLength ? undefined : t('focusPill.endAfterMinutes', { minutes: quick })}
            aria-pressed={
              isLength ? minutes === quick : Math.abs((choice?.minutes ?? 0) - quick) < 1
            }
            onClick={() => choose(quick)}
            className="justify-center px-2.5 tabular-nums aria-pressed:bg-accent-soft aria-pressed:text-accent-ink"
          >
            {quick}
          </Chip>
        ))}
      </SlidingRow>
    </div>
  );
}

type SlidingRowProps = { onSlide: (index: number) => void; children: ReactNode };

/** The pointer can slide over the four lengths, and chooses the one below it. */
function SlidingRow({ onSlide, children }: SlidingRowProps) {
  // A ref is enough, as nothing drawn depends on it. It keeps mere hovering from choosing a
  // length.
  const isSliding = useRef(false);
  const slide = ({ currentTarget, clientX }: PointerEvent) => {
    const { left, width } = currentTarget.getBoundingClientRect();
    // At 120 pixels into a row 200 wide, 120 / 200 * 4 = 2.4 gives index 2, which is 45 minutes.
    // The limits matter because a captured pointer can be outside the row, and the exact right
    // edge would give 4.
    onSlide(Math.max(0, Math.min(3, Math.floor(((clientX - left) / width) * 4))));
  };
  return (
    <div
      onPointerDown={(event) => {
        if (event.button !== 0) return;
        // With the capture, moves keep arriving here after the pointer has left the row.
        event.currentTarget.setPointerCapture(event.pointerId);
        isSliding.current = true;
        slide(event);
      }}
      onPointerMove={(event) => isSliding.current && slide(event)}
      onLostPointerCapture={() => {
        // Losing the capture covers both a release and a cancelled pointer, so a slide cannot stay
        // switched on.
        isSliding.current = false;
      }}
      className="grid touch-none grid-cols-4 gap-1"
    >
      {children}
    </div>
  );
}
