import { BlockList, isIP } from 'node:net';
import { networkInterfaces } from 'node:os';
import { isPrivateHost } from '../src/records/media/mediaHosts';

/** Whether a host may be in the public internet. What a name resolves to must still be checked. */
export function isPublicHost(hostname: string): boolean {
  const literal = hostname.replace(/^\[|\]$/g, '');
  return isIP(literal) ? isPublicAddress(literal) : !isPrivateHost({ hostname });
}

export function isPublicAddress(address: string): boolean {
  const family = isIP(address) === 4 ? 'ipv4' : 'ipv6';
  const isKnown = family === 'ipv4' || ASSIGNED.check(address, family);
  return isKnown && !SPECIAL.check(address, family) && !findNeighbours().check(address, family);
}

/** A proxy for the whole machine resolves names to such addresses, and connects to the real ones. */
export function isProxyAddress(address: string): boolean {
  return isIP(address) === 4 && PROXY.check(address);
}

const PROXY = listNets('198.18.0.0/15');

/** Public IPv6 addresses begin like this. All others are private, or IPv4 in another notation. */
const ASSIGNED = listNets('2000::/3');

/** Addresses of this machine, its network, its host or provider, of many machines, or of none. */
const SPECIAL = listNets(
  '0.0.0.0/8',
  '10.0.0.0/8',
  '100.64.0.0/10',
  '127.0.0.0/8',
  '168.63.129.16/32',
  '169.254.0.0/16',
  '172.16.0.0/12',
  '192.0.0.0/24',
  '192.0.2.0/24',
  '192.88.99.0/24',
  '192.168.0.0/16',
  '198.18.0.0/15',
  '198.51.100.0/24',
  '203.0.113.0/24',
  '224.0.0.0/3',
  '2001::/23',
  '2001:db8::/32',
  '2002::/16',
  '3fff::/20',
);

/** This machine's own networks, which may have public addresses that a firewall hides from others. */
function findNeighbours(): BlockList {
  const nets = Object.values(networkInterfaces()).flatMap((addresses) => addresses ?? []);
  return listNets(...nets.flatMap(({ cidr }) => cidr ?? []));
}

function listNets(...nets: string[]): BlockList {
  const list = new BlockList();
  for (const net of nets) {
    const [address = '', length] = net.split('/');
    list.addSubnet(address, Number(length), isIP(address) === 4 ? 'ipv4' : 'ipv6');
  }
  return list;
}
