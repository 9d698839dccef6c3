import { spawn } from 'node:child_process';

/** Installs a new version on macOS. The old application is kept until the new one stands in its place. */
const INSTALL_ARCHIVE = `
  app=$TAVRIN_APPLICATION
  while kill -0 "$TAVRIN_PROCESS" 2>/dev/null; do sleep 0.1; done
  if work=$(mktemp -d "$(dirname "$app")/.TAVRIN-update-XXXXXX") &&
    ditto -x -k "$TAVRIN_INSTALLER" "$work/new" &&
    codesign --verify --deep --strict "$work/new/"*.app &&
    mv "$app" "$work/old.app"
  then
    mv "$work/new/"*.app "$app" || mv "$work/old.app" "$app"
  fi
  [ -e "$app" ] && rm -rf "$work"
  [ -z "$TAVRIN_REOPEN" ] || open "$app"
`;

type Installation = {
  installer: string;
  application: string;
  /** Whether the new version is opened afterwards. */
  isToOpen: boolean;
};

/**
 * The command that installs a new version after the application has ended. On Windows, the
 * installer itself waits for that. On macOS, a script does, which gets its paths as environment
 * variables: these need no quoting.
 */
export function getInstallCommand(
  platform: NodeJS.Platform,
  { installer, application, isToOpen }: Installation,
): { command: string[]; values: Record<string, string> } {
  if (platform === 'win32') {
    const command = [installer, '--updated', '/S', ...(isToOpen ? ['--force-run'] : [])];
    return { command, values: {} };
  }
  const values = {
    TAVRIN_PROCESS: String(process.pid),
    TAVRIN_INSTALLER: installer,
    TAVRIN_APPLICATION: application,
    TAVRIN_REOPEN: isToOpen ? 'yes' : '',
  };
  return { command: ['/bin/sh', '-c', INSTALL_ARCHIVE], values };
}

export function launchDetached([program = '', ...given]: string[], values: Record<string, string>) {
  const env = { ...process.env, ...values };
  const options = { detached: true, stdio: 'ignore', windowsHide: true, env } as const;
  spawn(program, given, options).on('error', console.error).unref();
}
