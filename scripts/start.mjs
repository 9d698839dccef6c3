import { installPackages } from './setup.mjs';

installPackages();

const { build, preview } = await import('vite');
const { webService } = await import('./build/webService.mjs');
await build({ logLevel: 'warn' });

const hasScreen =
  process.platform !== 'linux' || process.env.DISPLAY || process.env.WAYLAND_DISPLAY;
const server = await preview({
  preview: { open: Boolean(hasScreen) },
  plugins: [webService('./app/api/handler.ts')],
});
const [address = ''] = server.resolvedUrls?.local ?? [];

console.log(`\nTavrin is running at ${address}\nPress Ctrl+C to stop it.`);
if (new URL(address).port !== '4173') {
  console.log(
    'Records that you keep at the usual port 4173 are not here: browsers keep them apart.',
  );
}
