/*
 * Gathers the dashboard's settings, each kept under its own storage key by `useStickyState`, with
 * the default used here. They are returned as one flat object of values and setters, from which
 * the widgets and other hooks pick what they need.
 */
import { useStickyState } from '../hooks/useStickyState';
import { type AppShortcut, DEFAULT_SHORTCUTS } from '../records/appShortcuts';
import { DEFAULT_XP_MULTIPLIER } from '../records/experience';

/**
 * `useStartUp` resets a stored value outside these three to `light`, so a further choice must be
 * added to its list as well.
 */
export type ThemePreference = 'light' | 'dark' | 'auto';

/** An entry with the `code` null means that the user has cleared the shortcut. */
export type ShortcutMap = Record<string, AppShortcut | { code: null; label: string }>;

/**
 * The settings of this device, which all its windows share. Those that `storage/syncKeys.ts` lists
 * also reach the user's other devices.
 */
export function usePreferences() {
  const [darkMode, setDarkMode] = useStickyState<ThemePreference>('light', 'nefo-darkmode-v3');
  const [isMuted, setMuted] = useStickyState(false, 'nefo-muted');
  const [clockStyle, setClockStyle] = useStickyState<'analog' | 'digital'>(
    'analog',
    'nefo-focus-clock-style',
  );
  const [soundIntensity, setSoundIntensity] = useStickyState(0.6, 'nefo-sound-intensity');
  const [showStuckSOS, setShowStuckSOS] = useStickyState(true, 'nefo-show-stuck-sos');
  const [compressImages, setCompressImages] = useStickyState(true, 'nefo-compress-images');
  const [autoHideNav, setAutoHideNav] = useStickyState(false, 'nefo-auto-hide-nav');
  const [xpMultiplier, setXpMultiplier] = useStickyState(
    DEFAULT_XP_MULTIPLIER,
    'nefo-xp-multiplier',
  );
  const [copyFormat, setCopyFormat] = useStickyState<'markdown' | 'text'>(
    'markdown',
    'nefo-copy-format',
  );
  const [copyDatePrefix, setCopyDatePrefix] = useStickyState(false, 'nefo-copy-date-prefix');
  const [copyWithNote, setCopyWithNote] = useStickyState(true, 'nefo-copy-with-note');
  // A map stored before an action existed has no entry for it. `useStartUp` adds the missing
  // defaults and keeps the user's entries.
  const [shortcuts, setShortcuts] = useStickyState<ShortcutMap>(
    DEFAULT_SHORTCUTS,
    'nefo-shortcuts-v4',
  );

  // This object is new on each render, so a memo or an effect should depend on the single values,
  // as `useTimerCard` does.
  return {
    darkMode,
    setDarkMode,
    isMuted,
    setMuted,
    clockStyle,
    setClockStyle,
    soundIntensity,
    setSoundIntensity,
    showStuckSOS,
    setShowStuckSOS,
    compressImages,
    setCompressImages,
    autoHideNav,
    setAutoHideNav,
    xpMultiplier,
    setXpMultiplier,
    copyFormat,
    setCopyFormat,
    copyDatePrefix,
    setCopyDatePrefix,
    copyWithNote,
    setCopyWithNote,
    shortcuts,
    setShortcuts,
  };
}

/**
 * Derived from the returned object, so a setting added there is also known to the hooks that take
 * all preferences.
 */
export type Preferences = ReturnType<typeof usePreferences>;
