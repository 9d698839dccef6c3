/*
 * Renders the tab buttons only; the caller renders the panels and gives them the ids that the tabs
 * point to. The chosen tab comes in as `value`, and both a click and a key press ask for another
 * through `onChange`. Only the chosen tab can be reached with Tab, so the arrow keys are the way
 * to the others.
 */
import type { KeyboardEvent } from 'react';

type TabsProps<Value extends string> = {
  label: string;
  value: Value;
  onChange: (value: Value) => void;
  tabs: readonly Tab<Value>[];
  /** Tabs get the ids `id-value`, and their panels `id-value-panel`, unless a tab sets its own. */
  id: string;
};

type Tab<Value> = { value: Value; label: string; id?: string; panelId?: string };

/** A row of tabs, which can also be chosen by arrow keys. */
export function Tabs<Value extends string>({ label, value, onChange, tabs, id }: TabsProps<Value>) {
  // Both the rendered button and the key handler take the id from here, so the handler finds the
  // right element even when a tab sets its own.
  const getId = (tab: Tab<Value>) => tab.id ?? `${id}-${tab.value}`;

  function pressKey(event: KeyboardEvent) {
    const at = tabs.findIndex((tab) => tab.value === value);
    // A key that is not listed gives undefined and keeps its normal effect, as the handler returns
    // before `preventDefault`.
    const next = { ArrowLeft: at - 1, ArrowRight: at + 1, Home: 0, End: -1 }[event.key];
    // The remainder and `at` together wrap round. With three tabs, going right from index 2 gives
    // 3 % 3 = 0, the first, and going left from 0 gives -1, which `at` reads as the last.
    const tab = next !== undefined && tabs.at(next % tabs.length);
    if (!tab) return;
    event.preventDefault();
    onChange(tab.value);
    // The button already exists, and a `tabIndex` of -1 still allows focus from code, so this need
    // not wait for the next render.
    document.getElementById(getId(tab))?.focus();
  }

  return (
    <div
      role="tablist"
      aria-label={label}
      onKeyDown={pressKey}
      className="inline-flex max-w-full rounded-full bg-sunken p-0.5"
    >
      {tabs.map((tab) => {
        const isActive = tab.value === value;
        return (
          <button
            key={tab.value}
            type="button"
            role="tab"
            id={getId(tab)}
            aria-selected={isActive}
            aria-controls={tab.panelId ?? `${id}-${tab.value}-panel`}
            tabIndex={isActive ? 0 : -1}
            onClick={() => onChange(tab.value)}
            className="press min-h-8 min-w-0 truncate rounded-full border border-transparent px-4 font-medium text-muted text-note hover:text-ink aria-selected:border-line aria-selected:bg-raised aria-selected:text-ink coarse:min-h-11"
          >
            {tab.label}
          </button>
        );
      })}
    </div>
  );
}
