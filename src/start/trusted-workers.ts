/**
 * Lets the page start workers from its own files and, as libraries do, from blobs. Scripts that
 * libraries add to the document get past here as well, but the document's policy runs none of a blob.
 */
export function admitWorkers(): void {
  const own = [`${location.origin}/`, 'blob:']
  trustedTypes.createPolicy('default', {
    createScriptURL: (address) => (own.some((start) => address.startsWith(start)) ? address : null),
  })
}
