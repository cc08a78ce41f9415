import { randomBytes } from 'node:crypto'
import readSheets from 'read-excel-file/node'
import writeSheet from 'write-excel-file/node'
import { BAD_REQUEST, Refusal } from './envelope'

type Row = readonly (string | number)[]

/** The cells of its first column, without those that are empty. */
export async function readColumn(file: File): Promise<string[]> {
  const bytes = Buffer.from(await file.arrayBuffer())
  const ending = file.name.slice(file.name.lastIndexOf('.')).toLowerCase()
  if (ending === '.csv')
    return toTexts(
      String(bytes)
        .split(/\r?\n/)
        .map((line) => line.split(',')),
    )
  if (ending !== '.xlsx') throw new Refusal(BAD_REQUEST, '仅支持 .xlsx 和 .csv 格式的表格')
  const [first] = await readSheets(bytes).catch(() => {
    throw new Refusal(BAD_REQUEST, '无法读取该表格')
  })
  return toTexts(first?.data ?? [])
}

const toTexts = (rows: readonly (readonly unknown[])[]) =>
  rows.map(([cell]) => String(cell ?? '').trim()).filter(Boolean)

/** Sheets that wait for whoever was told of them, under names that nobody can guess. */
export class Downloads {
  readonly #sheets = new Map<string, readonly Row[]>()

  add(title: string, rows: readonly Row[]): string {
    const name = `${title}_${randomBytes(16).toString('hex')}`
    this.#sheets.set(name, rows)
    return name
  }

  async take(name: string): Promise<Buffer | undefined> {
    const rows = this.#sheets.get(name)
    return rows && writeSheet(rows.map((row) => row.map((value) => ({ value })))).toBuffer()
  }
}
