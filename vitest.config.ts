import { playwright } from '@vitest/browser-playwright';
import { defineConfig } from 'vitest/config';
import { playOutside } from './dev/playOutside.ts';
import { BROWSER } from './tests/browser.ts';
import { LANGUAGE, TIME_ZONE } from './tests/moment.ts';
import { secondTries } from './tests/setup/secondTries.ts';

const clock = './tests/setup/clock.ts';

// Time runs out only for what hangs, also where the machine is slow or busy.
const patience = {
  testTimeout: 60_000,
  hookTimeout: 60_000,
  expect: { poll: { timeout: 15_000 } },
};

/** Pages are slow where too many work at once, and a gesture that is held up becomes another one. */
const pages = { ...patience, maxWorkers: 4, retry: 2 };

export default defineConfig({
  test: {
    silent: 'passed-only',
    reporters: ['default', secondTries],
    projects: [
      {
        test: {
          ...patience,
          name: 'rules',
          include: ['{app,dev,scripts}/**/*.test.ts', 'tests/sync/*.test.ts'],
          exclude: ['**/*.browser.test.*', '**/node_modules/**'],
          env: { TZ: TIME_ZONE },
          setupFiles: clock,
          // The database of the tests sets its timers by the real date, and the tests' own stands still.
          execArgv: ['--disable-warning=TimeoutOverflowWarning'],
        },
      },
      {
        extends: './vite.config.ts',
        root: '.',
        publicDir: 'app/public',
        // Vite finds these by itself, but not if a single file has a syntax error. It would then reload
        // pages in the middle of their tests, and the run would never end.
        optimizeDeps: {
          include: [
            '@supabase/supabase-js',
            'i18next',
            'lucide-react',
            'react',
            'react-dom',
            'react-i18next',
            'react/jsx-dev-runtime',
            'vitest-browser-react',
          ],
        },
        test: {
          ...pages,
          name: 'pages',
          sequence: { groupOrder: 1 },
          include: ['app/**/*.browser.test.{ts,tsx}'],
          setupFiles: [clock, './tests/setup/page.ts'],
          browser: {
            enabled: true,
            headless: true,
            screenshotFailures: false,
            commands: { playOutside: ({ context }) => playOutside(context) },
            provider: playwright({
              launchOptions: BROWSER,
              contextOptions: { timezoneId: TIME_ZONE, locale: LANGUAGE },
            }),
            instances: [{ browser: 'chromium' }],
          },
        },
      },
      {
        test: {
          ...pages,
          name: 'application',
          sequence: { groupOrder: 2 },
          include: ['tests/**/*.test.ts'],
          exclude: ['tests/sync/**'],
          globalSetup: './tests/setup/server.ts',
        },
      },
    ],
  },
});
