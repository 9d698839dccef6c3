/*
 * Builds the functions that answer when a page wants to open a link, copy a text, save a file or
 * show the icon of an application. Saving and the icon search turn failures into answers, so the
 * page gets a result instead of a rejection. A scheme becomes an application name, then a path
 * found by `mdfind`, then an icon. The handlers keep no state between calls.
 */
import { execFile } from 'node:child_process';
import { writeFile } from 'node:fs/promises';
import { extname } from 'node:path';
import { promisify } from 'node:util';
import type { Handlers } from '../channels/handle-requests';
import type { Shell } from '../main/shell';
import type { Application, DesktopRuntime, Dialogs } from '../runtime/desktopRuntime';

/**
 * `execFile` starts the program without a shell, so the quotes within a query arrive as they are.
 */
type RunProgram = (file: string, given: string[]) => Promise<{ stdout: string }>;

type Deps = Pick<Shell, 'openExternalSafely'> & {
  runtime: Pick<DesktopRuntime, 'clipboard' | 'readFileIcon'> & {
    application: Pick<Application, 'platform'>;
    dialogs: Pick<Dialogs, 'chooseSavePath'>;
  };
};

/** Requests of pages to the system around them. */
export function createSystemHandlers(
  { runtime, openExternalSafely }: Deps,
  run: RunProgram = promisify(execFile),
) {
  async function findApplication(name: string): Promise<string> {
    // `c` makes the search ignore capitals, which applications have in their names.
    const query = `kMDItemKind == "Application" && kMDItemDisplayName == "${name}"c`;
    try {
      const { stdout } = await run('mdfind', [query]);
      // There is one path on each line, and the first one wins. Without output this is an empty
      // text, which `get-app-icon` answers with null, just like a failed search.
      return stdout.split('\n', 1)[0]?.trim() ?? '';
    } catch (error) {
      console.warn('mdfind failed:', error);
      return '';
    }
  }

  return {
    'open-external': (_caller, url) => void openExternalSafely(url),

    'clipboard:write-text'(_caller, { text }) {
      if (typeof text !== 'string' || !text) return { success: false, error: 'missing_text' };
      runtime.clipboard.writeText(text);
      return { success: true };
    },

    async 'save-file'(_caller, { filename, content }) {
      try {
        // `backup.json` gives `json`. A name without an extension, such as `notes`, gets the
        // filter for JSON, but its suggested name stays `notes`.
        const extension = extname(filename).slice(1) || 'json';
        const filePath = await runtime.dialogs.chooseSavePath({
          defaultPath: filename,
          filters: [{ name: extension.toUpperCase(), extensions: [extension] }],
        });
        if (!filePath) return { success: false, canceled: true };
        await writeFile(filePath, content);
        return { success: true, filePath };
      } catch (error) {
        console.error('Failed to save file:', error);
        return { success: false, error: (error as Error).message };
      }
    },

    /** The icon of the application that opens links with this scheme. Only macOS can find it. */
    async 'get-app-icon'(_caller, scheme) {
      // `NOTION` finds `Notion`. A map has no inherited keys, so `__proto__` finds nothing here,
      // as it would in a plain object.
      const name = APPLICATIONS.get(String(scheme).toLowerCase());
      if (!name || runtime.application.platform !== 'darwin') return null;
      try {
        const path = await findApplication(name);
        // Without `await`, a rejection of `readFileIcon` would leave this function past the
        // `catch` below.
        return path ? await runtime.readFileIcon(path) : null;
      } catch (error) {
        console.warn('Failed to get app icon:', error);
        return null;
      }
    },
  } satisfies Partial<Handlers>;
}

/** The names of applications, by the scheme of their links. No other text ever gets into a query. */
const APPLICATIONS = new Map([
  ['notion', 'Notion'],
  ['obsidian', 'obsidian'],
  ['x-callback-url', 'x-callback-url'],
  ['vscode', 'Visual Studio Code'],
]);
