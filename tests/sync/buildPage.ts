import { fileURLToPath } from 'node:url';
import { build, type Rolldown } from 'vite';
import type { RunPage } from './openWindow';

/**
 * Builds the code of a window into one text, which each window runs anew. Modules hold what a window knows,
 * and windows in one process would share them.
 */
export async function buildPage(): Promise<RunPage> {
  const toPath = (file: string) => fileURLToPath(new URL(file, import.meta.url));
  const entry = toPath('./page.ts');
  const built = (await build({
    configFile: false,
    logLevel: 'warn',
    define: {
      'process.env.NODE_ENV': '"production"',
      'import.meta.env.VITE_BACKEND_URL': '"http://backend.example"',
      'import.meta.env.VITE_BACKEND_KEY': '"stand-in"',
    },
    resolve: {
      alias: [{ find: /^.*\/i18n$/, replacement: toPath('./noTexts.ts') }],
    },
    build: {
      write: false,
      minify: false,
      target: 'es2023',
      lib: { entry, formats: ['iife'], name: 'page' },
    },
  })) as Rolldown.RolldownOutput[];
  const code = built[0]?.output[0].code;
  let run: ((...globals: unknown[]) => ReturnType<RunPage>) | undefined;
  return (globals) => {
    run ??= new Function(...Object.keys(globals), `${code}\nreturn page;`) as unknown as typeof run;
    return (run as NonNullable<typeof run>)(...Object.values(globals));
  };
}
