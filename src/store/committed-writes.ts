let connection: IDBDatabase | undefined

/**
 * Opens a way to write records that stay even if the page ends in the same moment. The browser drops
 * writes that aren't committed by then, as those of localforage.
 */
export function openCommittedWrites(database: string) {
  const reopen = () => {
    connection?.close()
    connection = undefined
    openCommittedWrites(database)
  }
  const opening = indexedDB.open(database)
  opening.onsuccess = () => {
    connection = opening.result
    connection.onclose = reopen
    connection.onversionchange = reopen
  }
}

/** All of it is on its way to the disk when this returns; nothing is while there is no connection. */
export function writeCommitted(
  store: string,
  records: Iterable<[key: string, text: string]>,
): Promise<void> | undefined {
  if (!connection) return undefined
  const transaction = connection.transaction(store, 'readwrite')
  const written = new Promise<void>((resolve, reject) => {
    transaction.oncomplete = () => resolve()
    transaction.onabort = () => reject(transaction.error)
  })
  for (const [key, text] of records) transaction.objectStore(store).put(text, key)
  transaction.commit()
  return written
}
