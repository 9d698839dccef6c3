import { build, preview } from 'vite';
import type { TestProject } from 'vitest/node';

declare module 'vitest' {
  export interface ProvidedContext {
    origin: string;
  }
}

/** Builds the pages with the stand-ins for outside services and serves them to every test. */
export default async function serve(project: TestProject) {
  const outDir = '../.cache/tests';
  const mode = 'test';
  await build({ mode, logLevel: 'warn', build: { outDir, emptyOutDir: true } });
  const server = await preview({ mode, logLevel: 'warn', build: { outDir } });
  project.provide('origin', new URL(server.resolvedUrls?.local[0] ?? '').origin);
  return () => server.close();
}
