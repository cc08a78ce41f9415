import * as v from 'valibot'

// A list of wrong entries isn't gone through to its end.
v.setGlobalConfig({ abortEarly: true })

/**
 * Fields of records that strangers have filled in. What makes no sense counts as missing: nobody who
 * only reads may have to suffer for it.
 */
export const optional = <Schema extends v.GenericSchema>(schema: Schema) =>
  v.fallback(v.optional(schema), undefined)

export const either = v.union([v.string(), v.number()])

/** Numbers and texts stand for each other. */
export const text = v.pipe(either, v.transform(String))
export const number = v.pipe(either, v.transform(Number), v.finite())

/** For a value of which nothing is known. `String` may fail for those that strangers think of. */
export const textOf = (value: unknown): string => (v.is(either, value) ? String(value) : '')
export const numberOf = (value: unknown): number =>
  v.is(either, value) ? Number(value) : Number.NaN

/** No writing has as many accents upon one letter, and thousands take seconds to draw. */
const MOST_ACCENTS = 30
export const withFewAccents = (text: string): string =>
  text.replace(/\p{M}+/gu, (accents) => accents.slice(0, MOST_ACCENTS))

/** For what stands in a line or two: to lay a whole book out there takes the page ten seconds. */
const LONGEST_LINE = 2000
export const lineOf = (value: unknown): string =>
  withFewAccents(textOf(value).slice(0, LONGEST_LINE))
export const line = v.pipe(
  either,
  v.transform((value) => lineOf(value)),
)

/** Names a thousand winners. To read and draw more would keep the reader's page from all else. */
const LONGEST_DATA = 200_000
export const readable = (data = '') => (data.length > LONGEST_DATA ? '' : data)
