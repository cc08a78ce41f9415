let connection: IDBDatabase | undefined

/**
 * For what a page writes as it ends. The browser drops writes that aren't committed by then, as those
 * of localforage, and there is no time to open a connection.
 */
export function openLastConnection(database: string) {
  const reopen = () => {
    connection?.close()
    connection = undefined
    openLastConnection(database)
  }
  const opening = indexedDB.open(database)
  opening.onsuccess = () => {
    connection = opening.result
    connection.onclose = reopen
    connection.onversionchange = reopen
  }
}

/** All of it is on its way to the disk when this returns. */
export function writeAtOnce(store: string, records: Iterable<[key: string, text: string]>) {
  const transaction = connection?.transaction(store, 'readwrite')
  for (const [key, text] of records) transaction?.objectStore(store).put(text, key)
  transaction?.commit()
}
