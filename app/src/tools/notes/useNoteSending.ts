/*
 * Sends the text of a note to a target through the desktop bridge and keeps the last result of
 * each slot. While a call runs, `sending` holds its target and further sends are refused. The
 * answer is turned into a status, and two of the errors also call back to the caller. A result is
 * given out only while the text is still the one that was sent.
 */
import { useState } from 'react';
import type { NoteSlot, NoteTarget } from '../../bridge/desktopNotes';
import { getDesktopBridge } from '../../bridge/pageHost';
import { useStickyState } from '../../hooks/useStickyState';
import { parseBrainDumpText, parseLeadingDatePhrase } from '../../records/task/captureParser';
import type { TaskId } from '../../records/task/task';

export type ReminderList = { id: string; name: string };

/** The result of sending a note. It is shown as long as the note has the same text. */
type SendResult = {
  target: NoteTarget;
  text: string;
  status: 'sent' | 'remindersPermission' | 'remindersAccess' | 'sendFailed';
  id?: TaskId;
  listName?: string;
};

export const parseNote = (text: string) => parseBrainDumpText(text, parseLeadingDatePhrase);

type Obstacles = { onListMissing: () => void; onStorageFull: () => void };

export function useNoteSending(
  slot: NoteSlot,
  text: string,
  { onListMissing, onStorageFull }: Obstacles,
) {
  const [results, setResults] = useState<Partial<Record<NoteSlot, SendResult>>>({});
  const [sending, setSending] = useState<NoteTarget | null>(null);
  const [list, setList] = useStickyState<ReminderList | null>(
    null,
    'nefo-desktop-notes-reminder-list',
  );
  const result = results[slot];

  async function send(target: NoteTarget, chosen = list) {
    if (sending || !text.trim()) return;
    setSending(target);
    const isReminder = target === 'reminders';
    // A missing bridge and a rejected call both leave `answer` empty, which ends as `sendFailed`
    // below.
    const answer = await getDesktopBridge()
      ?.desktopNotesSend?.({
        slot,
        target,
        text,
        ...(target !== 'board' && { entries: parseNote(text) }),
        ...(isReminder && chosen && { reminderListId: chosen.id }),
      })
      .catch(() => null);
    const error = answer?.success ? null : answer?.error;
    if (error === 'storage_full') onStorageFull();
    if (isReminder && answer?.success) setList(chosen);
    if (error === 'reminders_list_missing') {
      // Forgets the list only if it is still the one that was tried; another one picked during the
      // call stays.
      setList((stored) => (stored?.id === chosen?.id ? null : stored));
      onListMissing();
    }
    const status = answer?.success ? 'sent' : (STATUSES[error ?? ''] ?? 'sendFailed');
    const id = answer?.success ? answer.id : undefined;
    const sent = { target, text, status, id, listName: isReminder ? chosen?.name : undefined };
    // `slot` is the one from the start of the call, so the result reaches the right note even if
    // another is shown by now.
    setResults((known) => ({ ...known, [slot]: sent }));
    setSending(null);
  }

  return {
    send,
    sending,
    result: result?.text === text ? result : undefined,
    forget: () => setResults(({ [slot]: _forgotten, ...others }) => others),
    list,
  };
}

const STATUSES: Record<string, SendResult['status']> = {
  reminders_permission_denied: 'remindersPermission',
  reminders_access_denied: 'remindersAccess',
};
