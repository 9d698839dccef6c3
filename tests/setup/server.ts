import { execSync } from 'node:child_process';
import { preview } from 'vite';
import type { TestProject } from 'vitest/node';
import { buildMcpServer } from '../../scripts/buildMcpServer.mjs';

declare module 'vitest' {
  export interface ProvidedContext {
    origin: string;
  }
}

/** Builds the pages with stand-ins for outside services and serves them to all tests. */
export default async function serve(project: TestProject) {
  const outDir = '../.cache/tests';
  // The test runner sets development mode, which the build would take over.
  execSync(`npx vite build --mode test --logLevel warn --emptyOutDir --outDir ${outDir}`, {
    env: { ...process.env, NODE_ENV: 'production' },
    stdio: 'inherit',
  });
  await buildMcpServer('.cache/mcp');
  // Not the usual port, so that a developer can run Tavrin during the tests.
  const server = await preview({
    mode: 'test',
    logLevel: 'warn',
    build: { outDir },
    preview: { port: 4273 },
  });
  const { origin } = new URL(server.resolvedUrls?.local[0] ?? '');
  // The backend starts with its first request. On a busy machine, a page would give up waiting for it.
  await fetch(`${origin}/outside/backend/auth/v1/user`);
  project.provide('origin', origin);
  return () => server.close();
}
