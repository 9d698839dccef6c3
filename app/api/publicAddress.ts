import { BlockList, isIP } from 'node:net';
import { networkInterfaces } from 'node:os';
import { isPrivateHost } from '../src/records/media/mediaHosts';

/** Whether the host of a parsed address may stand in the public net. A name still has to be resolved. */
export function isPublicHost(hostname: string): boolean {
  const literal = hostname.replace(/^\[|\]$/g, '');
  return isIP(literal) ? isPublicAddress(literal) : !isPrivateHost({ hostname });
}

export function isPublicAddress(address: string): boolean {
  const family = isIP(address) === 4 ? 'ipv4' : 'ipv6';
  const isKnown = family === 'ipv4' || ASSIGNED.check(address, family);
  return isKnown && !SPECIAL.check(address, family) && !findNeighbours().check(address, family);
}

/** Proxies for the whole machine answer names with these, and lead them to the true ones by themselves. */
export function isProxyAddress(address: string): boolean {
  return isIP(address) === 4 && PROXY.check(address);
}

const PROXY = listNets('198.18.0.0/15');

/** Beyond this, IPv6 holds only private addresses and other notations of IPv4. */
const ASSIGNED = listNets('2000::/3');

/** They lead to this machine, its own network or host, a carrier's, many machines at once, or nobody. */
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

/** Machines beside this one may have public addresses too, behind a wall that only strangers meet. */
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
