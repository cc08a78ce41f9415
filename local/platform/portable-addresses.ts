import type { Addresses, HostName } from './hosts'

/**
 * What clients sent may hold addresses of the platform, whose ports change from run to run. So
 * saved texts name the host instead.
 */
export function nameHosts(text: string, addresses: Addresses): string {
  const names = new Map(Object.entries(addresses).map(([name, address]) => [address, name]))
  return text.replace(/http:\/\/127\.0\.0\.1:\d+/g, (address) => {
    const name = names.get(address)
    return name ? `http://${name}.platform.invalid` : address
  })
}

export function addressHosts(text: string, addresses: Addresses): string {
  return text.replace(
    /http:\/\/(main|pc|passport)\.platform\.invalid/g,
    (_, name: HostName) => addresses[name],
  )
}
