import { once } from 'node:events';
import { Agent, createServer, type RequestListener } from 'node:http';
import { type AddressInfo, connect, isIP, type TcpNetConnectOpts } from 'node:net';
import { onTestFinished } from 'vitest';
import type { Network } from './fetchPublic';

/** For tests: connects all names and addresses to a local server, once `fetchPublic` allowed them. */
export async function openOutsideNet(
  answer: RequestListener,
  names: Record<string, string[]> = {},
): Promise<Network & { connected: string[] }> {
  const server = createServer(answer).listen(0, '127.0.0.1');
  await once(server, 'listening');
  onTestFinished(() => {
    server.closeAllConnections();
    server.close();
  });
  const { port } = server.address() as AddressInfo;
  const connected: string[] = [];
  const agent = new Agent();
  agent.createConnection = (options) => {
    const { lookup, host = '' } = options as TcpNetConnectOpts;
    if (isIP(host)) connected.push(host);
    return connect({
      // Real addresses are never used, so even if the tested check fails, no request leaves this machine.
      host: isIP(host) ? '127.0.0.1' : host,
      port,
      lookup: (name, how, tell) =>
        lookup?.(name, how, (error, found) => {
          if (!error) connected.push(...[found].flat().map((one) => Object(one).address));
          tell(error, error ? [] : [{ address: '127.0.0.1', family: 4 }]);
        }),
    });
  };
  return {
    agent,
    connected,
    // Resolves a name to the next address of its list each time, and then stays at the last one.
    resolve: async (name) => {
      const list = names[name] ?? [PUBLIC];
      const address = (list.length > 1 ? list.shift() : list[0]) ?? PUBLIC;
      return [{ address, family: address.includes(':') ? 6 : 4 }];
    },
  };
}

export const PUBLIC = '93.184.215.14';
