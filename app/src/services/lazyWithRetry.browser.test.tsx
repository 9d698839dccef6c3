import { Component, type ComponentType, type ReactNode } from 'react';
import { beforeEach, expect, test, vi } from 'vitest';
import { render } from 'vitest-browser-react';
import { lazyWithRetry } from './lazyWithRetry';

class Boundary extends Component<{ children: ReactNode }> {
  override state = { failure: '' };
  static getDerivedStateFromError = (error: Error) => ({ failure: error.message });
  override render = () => this.state.failure || this.props.children;
}

const reload = vi.fn((event: NavigateEvent) => event.preventDefault());

beforeEach(() => {
  reload.mockClear();
  navigation.addEventListener('navigate', reload);
  // React tells the console of every failure that reaches a screen.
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
  return expect.element(screen.container);
}

const loaded = async () => ({ default: () => 'Cards' });
const failed = (message: string) => () => Promise.reject(new Error(message));
const gone = failed('Failed to fetch dynamically imported module: /board.js');

test('a screen whose file is gone reloads the page once, and again only after it has loaded', async () => {
  await (await open(gone)).toHaveTextContent('Loading');
  expect(reload).toHaveBeenCalledOnce();
  await (await open(gone)).toHaveTextContent('Failed to fetch');
  expect(reload).toHaveBeenCalledOnce();

  await (await open(loaded)).toHaveTextContent('Cards');
  await (await open(gone)).toHaveTextContent('Loading');
  expect(reload).toHaveBeenCalledTimes(2);
});

test.each([
  ['a broken screen', failed('x is undefined'), true],
  ['a lost connection', gone, false],
])('%s is no reason to reload', async (_reason, importer, isOnline) => {
  const online = vi.spyOn(navigator, 'onLine', 'get').mockReturnValue(isOnline);
  await (await open(importer)).not.toHaveTextContent('Loading');
  expect(reload).not.toHaveBeenCalled();
  online.mockRestore();
});

test('a screen that did not load may be tried again', async () => {
  const importer = vi.fn(loaded).mockRejectedValueOnce(new Error('busy'));
  const Board = lazyWithRetry(importer, 'board');
  await (await show(Board)).toHaveTextContent('busy');
  await (await show(Board)).toHaveTextContent('Cards');
});
