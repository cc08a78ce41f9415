import { networkInterfaces } from 'node:os'

const ALL_ZERO = /(?:[0]{1,2}[:-]){5}[0]{1,2}/

/** The first real MAC address of the named network interface, or of any; empty without one. */
export function getMacAddress(interfaceName?: string): string {
  const interfaces = networkInterfaces()
  const addresses = interfaceName
    ? (interfaces[interfaceName] ?? [])
    : Object.values(interfaces).flatMap((list) => list ?? [])
  return addresses.find(({ mac }) => mac && !ALL_ZERO.test(mac))?.mac ?? ''
}

/** Names this computer to the platform; wired interfaces first, since they rarely change. */
export const getDeviceID = () =>
  (getMacAddress('以太网') || getMacAddress('eth0') || getMacAddress()).toUpperCase()
