import { build, type Plugin, type Rolldown, runnerImport } from 'vite';
import { REVISIONS } from '../../app/scriptable/core/revisions.ts';
import { writeUsageNote } from '../../app/scriptable/usageNotes.ts';

const SCRIPTS: Record<string, { entry: string; title: string }> = {
  'TAVRIN.scriptable': { entry: 'app/scriptable/brain-dump/main.ts', title: 'TAVRIN BrainDump' },
  'TAVRIN-Board.scriptable': { entry: 'app/scriptable/board/main.ts', title: 'TAVRIN Board' },
};

/** Publishes the phone scripts, and a file with the newest version of each. */
export function phoneScripts(): Plugin {
  return {
    name: 'tavrin-phone-scripts',
    async generateBundle() {
      for (const [name, source] of Object.entries(await buildPhoneScripts())) {
        this.emitFile({ type: 'asset', fileName: `examples/${name}`, source });
      }
    },
    configureServer: ({ middlewares }) =>
      void middlewares.use('/examples/', async (request, response, next) => {
        try {
          const name = (request.url ?? '').slice(1).split('?')[0] ?? '';
          const text = (await buildPhoneScripts())[name];
          // The folder may also hold other files of the site's owner.
          if (text === undefined) return next();
          response.setHeader('content-type', 'text/plain; charset=utf-8').end(text);
        } catch (error) {
          next(error);
        }
      }),
  };
}

export async function buildPhoneScripts(): Promise<Record<string, string>> {
  const { module } = await runnerImport<typeof import('../../app/src/services/settings.ts')>(
    './app/src/services/settings.ts',
  );
  const origin = module.settings.publicOrigin;
  const scripts = Object.entries(SCRIPTS).map(async ([name, { entry, title }]) => {
    const code = await bundle(entry, origin);
    return [name, `${writeUsageNote(title, origin)}\n\n${code}`];
  });
  return {
    ...Object.fromEntries(await Promise.all(scripts)),
    'updates.json': JSON.stringify(REVISIONS, null, 2),
  };
}

/** Builds a script as a single file without imports, which its user can read. */
async function bundle(input: string, origin: string): Promise<string> {
  const built = (await build({
    configFile: false,
    publicDir: false,
    logLevel: 'warn',
    define: { 'import.meta.env.VITE_PUBLIC_ORIGIN': JSON.stringify(origin) },
    build: {
      write: false,
      minify: false,
      modulePreload: false,
      target: 'es2022',
      rolldownOptions: {
        input,
        // This keeps the line with the address of the API, by which pages recognise a script.
        output: { format: 'es', topLevelVar: false },
        optimization: { inlineConst: false },
      },
    },
  })) as Rolldown.RolldownOutput;
  return built.output[0].code;
}
