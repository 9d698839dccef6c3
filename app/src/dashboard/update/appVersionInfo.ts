import { isPackagedContext } from '../../bridge/pageHost';
import { aText, readFields } from '../../records/read/readFields';
import { settings } from '../../services/settings';
import { compareVersions } from '../../utils/compareVersions';
import { isRecord } from '../../utils/isRecord';

/** What is published beside the pages of the newest version. */
export type AppVersionInfo = {
  version?: string;
  /** One text, or one for each language: `zh` and `en`. */
  notes?: string | Record<string, string>;
};

const LONGEST_WAIT_MS = 8000;

/** Null when nobody answers, which does not mean that there is nothing newer. */
export async function fetchAppVersionInfo(): Promise<AppVersionInfo | null> {
  try {
    // An installed page lies beside the version that it came with.
    const origin = isPackagedContext() ? settings.publicOrigin : '';
    const response = await fetch(`${origin}/version.json?t=${Date.now()}`, {
      cache: 'no-store',
      signal: AbortSignal.timeout(LONGEST_WAIT_MS),
    });
    if (!response.ok) throw new Error('Failed to fetch version info');
    const record: unknown = await response.json();
    return isRecord(record) ? readFields<AppVersionInfo>(record, { version: aText }) : null;
  } catch (error) {
    console.warn('Version check failed:', error);
    return null;
  }
}

/** Null as well when nobody answers; who must tell the two apart asks `isNewerVersion`. */
export async function checkForNewerVersion(running: string): Promise<AppVersionInfo | null> {
  const info = await fetchAppVersionInfo();
  return isNewerVersion(info, running) ? info : null;
}

export function isNewerVersion(info: AppVersionInfo | null, running: string): boolean {
  return compareVersions(String(info?.version), running) > 0;
}

export function getVersionNotes({ notes }: AppVersionInfo, language: string): string {
  if (typeof notes === 'string') return notes;
  const text = notes?.[language.split('-')[0] ?? ''] || notes?.en || notes?.zh;
  return typeof text === 'string' ? text : '';
}
