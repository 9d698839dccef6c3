import { isRecord } from '../../src/utils/isRecord';

/** What is known of a new version. */
export type UpdateInfo = {
  version?: string;
  files?: { url?: string; path?: string }[];
  path?: string;
  /** One text or note, or a list of them. */
  releaseNotes?: unknown;
};

/** Whether this build looks for updates itself. An application store updates what it has sold. */
export const shouldEnableAutoUpdates = ({
  isPackaged,
  isMas = false,
}: {
  isPackaged: boolean;
  isMas?: boolean;
}): boolean => isPackaged && !isMas;

export function formatAutoUpdateVersion(version: unknown): string {
  const text = typeof version === 'string' ? version.trim() : '';
  if (!text) return 'the latest version';
  return text.startsWith('v') ? text : `v${text}`;
}

export function extractReleaseNotesText(releaseNotes: unknown): string {
  const notes = Array.isArray(releaseNotes) ? releaseNotes : [releaseNotes];
  return notes.map(readNote).filter(Boolean).join('\n\n');
}

export function createAutoUpdateLogMeta(info: UpdateInfo = {}) {
  const files = Array.isArray(info.files) ? info.files : [];
  return {
    version: info.version ?? null,
    files: files.length,
    path: info.path ?? files[0]?.url ?? files[0]?.path ?? null,
  };
}

function readNote(note: unknown): string {
  const text = isRecord(note) ? note.note : note;
  return typeof text === 'string' ? text.trim() : '';
}
