/** The address itself where it is one of the web, else the same place over https. */
export function toWebAddress(address: string): string {
  if (/^https?:\/\//i.test(address)) return address
  return `https://${address.replace(/^([a-z][a-z\d+.-]*:)?\/\//i, '')}`
}
