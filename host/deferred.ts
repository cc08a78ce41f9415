export interface Deferred<Value> {
  readonly promise: Promise<Value>
  resolve(value: Value): void
}

/** A promise that its owner completes: the host's own runtime may be older than the built-in one. */
export function deferred<Value = true>(): Deferred<Value> {
  let resolve: (value: Value) => void = () => {}
  const promise = new Promise<Value>((complete) => {
    resolve = complete
  })
  return { promise, resolve }
}
