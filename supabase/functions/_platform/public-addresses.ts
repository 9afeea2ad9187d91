import { BlockList, isIP } from 'node:net'

// Everything that leads into a private network, to this machine, or round about to either of them.
const closed4 = [
  '0.0.0.0/8',
  '10.0.0.0/8',
  '100.64.0.0/10',
  '127.0.0.0/8',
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
]
// of IPv6 only 2000::/3 is public at all; inside it, tunnels carry IPv4 addresses of their own
const closed6 = ['2001::/23', '2001:db8::/32', '2002::/16', '3fff::/20']

const closed = new BlockList()
const open6 = new BlockList()
const add = (list: BlockList, ranges: string[], type: 'ipv4' | 'ipv6') => {
  for (const range of ranges) {
    const [net, bits] = range.split('/')
    list.addSubnet(net, Number(bits), type)
  }
}
add(closed, closed4, 'ipv4')
add(closed, closed6, 'ipv6')
add(open6, ['2000::/3'], 'ipv6')

export function isPublicAddress(address: string) {
  const version = isIP(address)
  if (version === 4) return !closed.check(address, 'ipv4')
  return version === 6 && open6.check(address, 'ipv6') && !closed.check(address, 'ipv6')
}
