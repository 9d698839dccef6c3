import { useState } from 'react';
import type { BoardModalState } from '../boardProps';

export type BoardToast = { message: string; type: 'success' | 'error' | 'warning' | 'info' };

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
    showToast: (message: string, type: BoardToast['type'] = 'info') => setToast({ message, type }),
    closeToast: () => setToast(null),
  };
}
