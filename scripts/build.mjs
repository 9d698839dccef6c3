import { installPackages } from './setup.mjs';

installPackages();

const { build, loadEnv } = await import('vite');
const { buildWebService } = await import('./build/webService.mjs');
await build();
await buildWebService('app');
await import('./buildFunctions.mjs');

if (!loadEnv('production', '.').VITE_PUBLIC_ORIGIN) {
  console.log(
    '\nFor a public site, set VITE_PUBLIC_ORIGIN: its links name an example address now.',
  );
}
