/*
 * Builds the application and serves it on this machine, after installing missing packages. If it
 * already answers at the usual address, the new server only opens the browser there and closes
 * again.
 */
import { installPackages } from './setup.mjs';

installPackages();

/**
 * Imported only now, as a static import would be resolved before the packages are installed.
 */
const { build, preview } = await import('vite');
const { webService } = await import('./build/webService.mjs');
await build({ logLevel: 'warn' });

const USUAL_ADDRESS = 'http://localhost:4173/';
/**
 * No answer within two seconds, or one that isn't JSON, counts as not running.
 */
const isRunning = await fetch(`${USUAL_ADDRESS}version.json`, { signal: AbortSignal.timeout(2000) })
  .then((answer) => answer.json())
  .then(
    ({ syncRevision }) => syncRevision !== undefined,
    () => false,
  );
const hasScreen =
  process.platform !== 'linux' || process.env.DISPLAY || process.env.WAYLAND_DISPLAY;
// Only a preview server can open the browser, so one is started even if Tavrin runs already.
const server = await preview({
  logLevel: 'warn',
  preview: { open: Boolean(hasScreen) && (isRunning ? USUAL_ADDRESS : true) },
  plugins: [webService('./app/api/ownMachine.ts')],
});
const [address = ''] = server.resolvedUrls?.local ?? [];

if (isRunning) {
  await server.close();
  console.log(`\nTavrin is running already, at ${USUAL_ADDRESS}`);
} else {
  console.log(`\nTavrin is running at ${address}\nPress Ctrl+C to stop it.`);
  if (address !== USUAL_ADDRESS) {
    console.log(
      'Records that you keep at the usual port 4173 are not here: browsers keep them apart.',
    );
  }
}
