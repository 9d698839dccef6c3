import { useState } from 'react';
import type { BoardItemId } from '../../records/card/boardItem';

/** The dialog that is open, one at a time. A closed one keeps its data until it has disappeared. */
export type BoardModalState = { isOpen: boolean } & (
  | { type: null; data?: unknown }
  | { type: 'deleteReferencedItem'; data: { id: BoardItemId; referenceCount: number } }
  | { type: 'renameTab' | 'deleteTab' | 'archiveTab'; data: string }
  | { type: 'moveTab'; data: { count: number; itemId?: BoardItemId } }
  | { type: 'deleteSelected'; data: number }
);

export type BoardToast = {
  message: string;
  type: 'success' | 'error' | 'warning' | 'info';
  action?: { label: string; run: () => void };
};

export type BoardDialogs = ReturnType<typeof useBoardDialogs>;

/** The dialog and the message that the board shows, one of each at a time. */
export function useBoardDialogs() {
  const [modalState, openModal] = useState<BoardModalState>({ type: null, isOpen: false });
  const [toast, setToast] = useState<BoardToast | null>(null);
  return {
    modalState,
    openModal,
    closeModals: () => openModal(({ data }) => ({ type: null, isOpen: false, data })),
    toast,
    showToast: (
      message: string,
      type: BoardToast['type'] = 'info',
      action?: BoardToast['action'],
    ) => setToast({ message, type, action }),
    closeToast: () => setToast(null),
  };
}
