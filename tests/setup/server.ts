import { execSync } from 'node:child_process';
import { preview } from 'vite';
import type { TestProject } from 'vitest/node';
import { buildMcpServer } from '../../scripts/buildMcpServer.mjs';

declare module 'vitest' {
  export interface ProvidedContext {
    origin: string;
  }
}

/** Builds the pages with the stand-ins for outside services and serves them to every test. */
export default async function serve(project: TestProject) {
  const outDir = '../.cache/tests';
  // The test runner works in development mode, and a build inside it would follow.
  execSync(`npx vite build --mode test --logLevel warn --emptyOutDir --outDir ${outDir}`, {
    env: { ...process.env, NODE_ENV: 'production' },
    stdio: 'inherit',
  });
  await buildMcpServer('.cache/mcp');
  // Whoever starts Tavrin meanwhile finds its usual port free.
  const server = await preview({
    mode: 'test',
    logLevel: 'warn',
    build: { outDir },
    preview: { port: 4273 },
  });
  project.provide('origin', new URL(server.resolvedUrls?.local[0] ?? '').origin);
  return () => server.close();
}
