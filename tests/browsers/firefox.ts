/*
 * Runs Firefox as a child process and wraps its WebDriver BiDi commands in the methods of a Wire.
 * The address of the WebSocket comes from what Firefox prints at its start. Commands share that
 * one socket, and an id leads each answer back to the promise that waits for it.
 */
import { once } from 'node:events';
import { createInterface } from 'node:readline';
import type { Screen } from './screen';
import type { Wire } from './wire';

type Answer = { id?: number; type: string; result?: unknown; message?: string };

/** Starts Firefox and controls it over a WebSocket. */
export async function startFirefox(screen: Screen): Promise<Wire> {
  // Port 0 lets the system pick a free port, which is why the address has to be read from the
  // output.
  const firefox = screen.start('firefox-esr', [
    ...['--profile', screen.home, '--no-remote', '--remote-debugging-port=0'],
    ...['--width', '1280', '--height', '1380'],
  ]);
  const send = await connect(await readAddress(firefox.stderr));
  // The session must exist before the commands below can be sent.
  await send('session.new', { capabilities: {} });

  return {
    async open(url) {
      const { context } = await send<{ context: string }>('browsingContext.create', {
        type: 'window',
      });
      await send('browsingContext.navigate', { context, url, wait: 'complete' });
      return context;
    },
    async run(context, code) {
      const answer = await send<{
        result: { value: string };
        exceptionDetails?: { text: string };
      }>('script.evaluate', { expression: code, target: { context }, awaitPromise: true });
      // A script that throws still counts as a successful command, so its error has to be raised
      // here.
      if (answer.exceptionDetails) throw new Error(answer.exceptionDetails.text);
      return answer.result.value;
    },
    async act(context, actions) {
      await send('input.performActions', { context, actions });
    },
    async takePicture(context) {
      const { data } = await send<{ data: string }>('browsingContext.captureScreenshot', {
        context,
      });
      return data;
    },
    async close(context) {
      await send('browsingContext.close', { context });
    },
    async quit() {
      // Listens before the kill, so that the exit cannot be missed.
      const end = once(firefox, 'exit');
      firefox.kill();
      await end;
    },
  };
}

async function readAddress(output: NodeJS.ReadableStream): Promise<string> {
  for await (const line of createInterface(output)) {
    const [, address] = /listening on (ws:\S+)/.exec(line) ?? [];
    if (address) {
      // Firefox goes on writing. It would stop if nothing read its output.
      output.resume();
      return address;
    }
  }
  // Reached when the output ends without an address, for example because Firefox has quit.
  throw new Error('Firefox did not start.');
}

async function connect(address: string) {
  const socket = new WebSocket(`${address}/session`);
  await new Promise((resolve, reject) => {
    socket.onopen = resolve;
    socket.onerror = reject;
  });
  const waiting = new Map<number, (answer: Answer) => void>();
  socket.onmessage = ({ data }) => {
    const answer: Answer = JSON.parse(data);
    // Ids start at 1, so this test skips just the messages without one, such as events.
    if (answer.id) waiting.get(answer.id)?.(answer);
  };
  let lastId = 0;
  return <Result>(method: string, params: object) =>
    new Promise<Result>((resolve, reject) => {
      const id = ++lastId;
      // The entry is in place before the command goes out, and removes itself once answered.
      waiting.set(id, ({ type, result, message }) => {
        waiting.delete(id);
        if (type === 'success') resolve(result as Result);
        else reject(new Error(`${method}: ${message}`));
      });
      socket.send(JSON.stringify({ id, method, params }));
    });
}
