/*
 * Mounts lazily loaded screens in a real browser and checks what they show and whether the page is
 * asked to reload. An error boundary turns a thrown error into text, so waiting, success and
 * failure can be told apart by the content of the container. All tests share one spy for reloads,
 * which is cleared before each of them.
 */
import { Component, type ComponentType, type ReactNode } from 'react';
import { beforeEach, expect, test, vi } from 'vitest';
import { render } from 'vitest-browser-react';
import { lazyWithRetry } from './lazyWithRetry';

class Boundary extends Component<{ children: ReactNode }> {
  override state = { failure: '' };
  static getDerivedStateFromError = (error: Error) => ({ failure: error.message });
  override render = () => this.state.failure || this.props.children;
}

/**
 * Cancelling the event keeps the page in place: a reload is counted, but does not end the test
 * run.
 */
const reload = vi.fn((event: NavigateEvent) => event.preventDefault());

beforeEach(() => {
  reload.mockClear();
  navigation.addEventListener('navigate', reload);
  // React logs each error that reaches a boundary.
  const log = vi.spyOn(console, 'error').mockReturnValue();
  return () => {
    navigation.removeEventListener('navigate', reload);
    log.mockRestore();
  };
});

type Importer = () => Promise<{ default: () => ReactNode }>;

const open = (importer: Importer) => show(lazyWithRetry(importer, 'board', 'Loading'));

async function show(Board: ComponentType) {
  const screen = await render(
    <Boundary>
      <Board />
    </Boundary>,
  );
  // Matchers of this assertion poll until they pass, which gives a screen time to load. Callers
  // therefore await twice: the rendering, then the matcher.
  return expect.element(screen.container);
}

const loaded = async () => ({ default: () => 'Cards' });
const failed = (message: string) => () => Promise.reject(new Error(message));
const gone = failed('Failed to fetch dynamically imported module: /board.js');

test('if the file of a screen is missing, the page reloads once, and again only after a success', async () => {
  // Each `open` creates a new component under the same name, as a reloaded page would, so only the
  // stored mark carries over. The success in between removes it, which allows the second reload.
  await (await open(gone)).toHaveTextContent('Loading');
  expect(reload).toHaveBeenCalledOnce();
  await (await open(gone)).toHaveTextContent('Failed to fetch');
  expect(reload).toHaveBeenCalledOnce();

  await (await open(loaded)).toHaveTextContent('Cards');
  await (await open(gone)).toHaveTextContent('Loading');
  expect(reload).toHaveBeenCalledTimes(2);
});

test('an error in a screen does not reload the page', async () => {
  await (await open(failed('x is undefined'))).toHaveTextContent('x is undefined');
  expect(reload).not.toHaveBeenCalled();
});

test('without a connection a screen waits for one', async () => {
  const connection = vi.spyOn(navigator, 'onLine', 'get').mockReturnValue(false);
  const importer = vi.fn(loaded).mockImplementationOnce(gone);
  const screen = await open(importer);
  // Without this wait, the placeholder could be checked before the first attempt has failed.
  await expect.poll(() => importer.mock.settledResults[0]?.type).toBe('rejected');
  await screen.toHaveTextContent('Loading');
  connection.mockRestore();
  window.dispatchEvent(new Event('online'));
  await screen.toHaveTextContent('Cards');
  expect(reload).not.toHaveBeenCalled();
});

test('a screen that failed to load can be tried again', async () => {
  const importer = vi.fn(loaded).mockRejectedValueOnce(new Error('busy'));
  // The same component is mounted twice, so the second mounting must call the importer again
  // instead of reusing the rejected promise.
  const Board = lazyWithRetry(importer, 'board');
  await (await show(Board)).toHaveTextContent('busy');
  await (await show(Board)).toHaveTextContent('Cards');
});
