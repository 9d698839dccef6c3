import { installPackages } from './setup.mjs';

installPackages();

const { build, preview } = await import('vite');
await build({ logLevel: 'warn' });

const hasScreen =
  process.platform !== 'linux' || process.env.DISPLAY || process.env.WAYLAND_DISPLAY;
const server = await preview({ preview: { open: Boolean(hasScreen) } });
console.log('\nTavrin is running. Press Ctrl+C to stop it.');
server.printUrls();
