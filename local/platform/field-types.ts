import * as v from 'valibot'

// Forms and queries carry everything as text.

export const Id = v.pipe(v.string(), v.digits(), v.transform(Number))

/** A list as JSON text. */
export const listOf = <Item extends v.GenericSchema>(item: Item) =>
  v.pipe(v.string(), v.parseJson(), v.array(item))

export const Switch = v.pipe(
  v.picklist(['0', '1']),
  v.transform((value) => value === '1'),
)
