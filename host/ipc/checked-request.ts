import * as v from 'valibot'

/** The page's value in the shape that the engine can take. */
export function checkedRequest<Request>(
  shape: v.GenericSchema<unknown, Request>,
  value: unknown,
): Request {
  const result = v.safeParse(shape, value)
  if (result.success) return result.output
  // Only the places: the library's own message quotes values, and one may be a token.
  const places = result.issues.map((issue) => v.getDotPath(issue) ?? 'the whole')
  throw new TypeError(`The request has a wrong shape: ${places.join(', ')}`)
}
