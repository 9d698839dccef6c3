/*
 * Installs the packages, then builds the pages, the programs and the functions one after another.
 */
import { installPackages } from './setup.mjs';

installPackages();

/**
 * Static imports would load before `installPackages` runs, so these wait for it.
 */
const { build, loadEnv } = await import('vite');
const { buildMcpServer } = await import('./buildMcpServer.mjs');
const { buildProgram } = await import('./build/buildProgram.mjs');
await build();
await buildProgram('app/api/serve.ts', 'app/web-service.mjs');
await buildMcpServer('.cache/mcp');
await import('./buildFunctions.mjs');

if (!loadEnv('production', '.').VITE_PUBLIC_ORIGIN) {
  console.log(
    '\nFor a public site, set VITE_PUBLIC_ORIGIN: its links name an example address now.',
  );
}
