import { spawn } from 'node:child_process';

const RUN_INSTALLER = `
  Wait-Process -Id $env:TAVRIN_PROCESS -ErrorAction SilentlyContinue
  Start-Process -FilePath $env:TAVRIN_INSTALLER -ArgumentList "/S $env:TAVRIN_REOPEN"
`;

/** The old application is kept until the new one stands in its place. */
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

/**
 * Each waits for the application to end. Paths come as values of the environment, since no command line
 * could quote all of them.
 */
export const INSTALL_COMMANDS = {
  windows: ['powershell.exe', '-NoProfile', '-Command', RUN_INSTALLER],
  mac: ['/bin/sh', '-c', INSTALL_ARCHIVE],
};

export function launchDetached([program = '', ...given]: string[], values: Record<string, string>) {
  const env = { ...process.env, ...values };
  const options = { detached: true, stdio: 'ignore', windowsHide: true, env } as const;
  spawn(program, given, options).on('error', console.error).unref();
}
