import { isPackagedContext } from '../../bridge/pageHost';
import { aText, readFields } from '../../records/read/readFields';
import { settings } from '../../services/settings';
import { compareVersions } from '../../utils/compareVersions';
import { isRecord } from '../../utils/isRecord';

/** The file `version.json` that is published with each version. */
export type AppVersionInfo = {
  version?: string;
  /** One text for all languages, or one each for `zh` and `en`. */
  notes?: string | Record<string, string>;
};

const LONGEST_WAIT_MS = 8000;

/** Null if there was no answer. Then it is unknown whether there is a newer version. */
export async function fetchAppVersionInfo(): Promise<AppVersionInfo | null> {
  try {
    // The pages of an installed application only know the version that they came with.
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

/** Null also if there was no answer. To tell the two cases apart, use `isNewerVersion`. */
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
