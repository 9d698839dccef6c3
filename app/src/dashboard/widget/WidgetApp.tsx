/*
 * Builds one widget window: the type and id come from the page's address, and the type decides
 * which module is drawn inside the window frame. Commands from the desktop bridge arrive through a
 * single subscription and are turned into state. That state then reaches the module as props: a
 * counter for focus requests, an object for notes and a command for the timer. Theme, language and
 * the shortcut are left to hooks, which get the same id and type.
 */
import { useEffect, useMemo, useState } from 'react';
import { getDesktopBridge } from '../../bridge/pageHost';
import { setLanguage } from '../../services/i18n';
import { lazyWithRetry } from '../../services/lazyWithRetry';
import { useSound } from '../../services/useSound';
import { SyncToast } from '../../sync/SyncToast';
import type { FocusTimerCommand } from '../../tools/timer/useTimerCommands';
import { normalizeUiLanguage } from '../../utils/language';
import { readTimerCommand } from '../commands/readTimerCommand';
import { ModuleBoundary } from '../modules/ModuleBoundary';
import { usePreferences } from '../usePreferences';
import { useDesktopSettings } from './useDesktopSettings';
import { useWidgetTheme } from './useWidgetTheme';
import { WidgetWindow } from './WidgetWindow';
import { readWidgetId, readWidgetType } from './widgetAddress';

/**
 * Loaded on demand, so a window fetches only the code of the module that it draws.
 */
const BrainDumpWidget = lazyWithRetry(() => import('./BrainDumpWidget'), 'widget-brain-dump');
const BoardWidget = lazyWithRetry(() => import('./BoardWidget'), 'widget-paste-board');
const FocusWidget = lazyWithRetry(() => import('./FocusWidget'), 'widget-focus-pill');
const CalendarWidget = lazyWithRetry(() => import('./CalendarWidget'), 'widget-calendar-module');
const NotesWidget = lazyWithRetry(
  () => import('../../tools/notes/DesktopNotes'),
  'widget-desktop-notes',
);

/** A small window of the desktop application with a single module. */
export function WidgetApp() {
  // The reader is passed, not called, so React runs it once, on the first render, and type and id
  // then stay fixed.
  const [type] = useState(readWidgetType);
  const [id] = useState(readWidgetId);
  const { darkMode, isMuted } = usePreferences();
  const playSound = useSound(isMuted);
  useWidgetTheme(id, darkMode);
  useDesktopSettings(type);

  const [isLeaving, setLeaving] = useState(false);
  // A count and not a flag: a second request in a row still changes the prop, where setting true
  // twice would change nothing.
  const [focusRequests, setFocusRequests] = useState(0);
  const [noteRequest, setNoteRequest] = useState<{ slot?: number } | null>(null);
  const [timerCommand, setTimerCommand] = useState<FocusTimerCommand | null>(null);
  useEffect(() => {
    if (!id) return;
    // Only the first subscriber gets earlier commands, so one handler takes care of all of them.
    return getDesktopBridge()?.onWidgetCommand?.((command) => {
      // Any phase other than 'hide' makes the window visible again.
      if (command?.type === 'surface-transition') setLeaving(command.phase === 'hide');
      if (command?.type === 'language-changed') setLanguage(normalizeUiLanguage(command.language));
      // Each widget has only one field, so all these commands mean the same.
      if (/^focus-.+-input$/.test(command?.type ?? '')) setFocusRequests((count) => count + 1);
      // A new object for each command, so asking for the same slot twice is still a change.
      if (command?.type === 'focus-notes-input') setNoteRequest({ slot: command.slot });
      const request = readTimerCommand(command);
      if (request) setTimerCommand(request);
    });
  }, [id]);

  // If only isLeaving changes, the element stays the same, and React can skip the module while the
  // window fades.
  const module = useMemo(() => {
    if (type === 'brainDump') {
      return <BrainDumpWidget playSound={playSound} pendingFocusSignal={focusRequests} />;
    }
    if (type === 'focus') {
      return <FocusWidget playSound={playSound} externalCommand={timerCommand} />;
    }
    if (type === 'calendar') return <CalendarWidget playSound={playSound} />;
    if (type === 'board') {
      return <BoardWidget playSound={playSound} pendingFocus={focusRequests} />;
    }
    return <NotesWidget focusRequest={noteRequest} />;
  }, [type, playSound, focusRequests, timerCommand, noteRequest]);

  return (
    <>
      <WidgetWindow id={id} type={type} isLeaving={isLeaving}>
        <ModuleBoundary id={MODULES[type]}>{module}</ModuleBoundary>
      </WidgetWindow>
      <SyncToast />
    </>
  );
}

const MODULES = {
  brainDump: 'brainDump',
  focus: 'timer',
  calendar: 'calendar',
  board: 'pasteboard',
  notes: 'notes',
} as const;
