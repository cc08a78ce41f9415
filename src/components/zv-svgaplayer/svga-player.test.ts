import { strToU8, zipSync, zlibSync } from 'fflate'
import { expect, test, vi } from 'vitest'
import { encode } from '#common/voice/signalling/codec'
import { fitInto } from './fit-into'
import { LineCap, ShapeType, writeMovieEntity } from './movie.js'
import { sharedParser } from './parser'
import { BezierPath, EllipsePath, type Path, RectPath, type Surface } from './paths'
import { Ticker } from './ticker'
import type { VideoEntity } from './video-entity'

const png = Uint8Array.from([0x89, 0x50, 0x4e, 0x47, ...Array(40_000).fill(7)])

const load = (file: Uint8Array) =>
  new Promise<VideoEntity>((resolve, reject) => {
    const url = `data:application/octet-stream;base64,${Buffer.from(file).toString('base64')}`
    sharedParser.loadAssets(url, resolve, reject)
  })

const archive = (movie: object, files = {}) =>
  zipSync({ 'movie.spec': strToU8(JSON.stringify(movie)), ...files })

test('Both kinds of file describe the same animation', async () => {
  const frame = { alpha: 0.5, layout: { x: 1, y: 2, width: 3, height: 4 }, clipPath: 'M1 1' }
  const transform = { a: 1, b: 0, c: 0, d: 1, tx: 5, ty: 0 }
  const size = { width: 100, height: 50 }
  const rect = { x: 0, y: 0, width: 12, height: 9, cornerRadius: 10 }
  const [styles, fill] = [
    { strokeWidth: 2, miterLimit: 4 },
    { r: 1, g: 0.5, b: 0, a: 1 },
  ]
  const looks = { lineCap: 'round', lineJoin: 'miter', lineDash: [4, 2, 1] }
  const described = {
    movie: { viewBox: size, fps: 10, frames: 2 },
    images: { bell: 'bell-file' },
    sprites: [
      {
        imageKey: 'bell',
        matteKey: 'bell.matte',
        frames: [
          {
            ...frame,
            transform,
            shapes: [
              { type: 'rect', args: rect, styles: { ...styles, ...looks, fill: [1, 0.5, 0, 1] } },
            ],
          },
          { shapes: [{ type: 'keep' }] },
        ],
      },
    ],
  }
  const dashes = { lineDashI: 4, lineDashII: 2, lineDashIII: 1 }
  const shape = {
    type: ShapeType.RECT,
    rect,
    styles: { ...styles, ...dashes, fill, lineCap: LineCap.LineCap_ROUND },
  }
  const message = encode(writeMovieEntity, {
    params: { viewBoxWidth: 100, viewBoxHeight: 50, fps: 10, frames: 2 },
    images: { bell: png },
    sprites: [
      {
        imageKey: 'bell',
        matteKey: 'bell.matte',
        frames: [{ ...frame, transform, shapes: [shape] }, { shapes: [{ type: ShapeType.KEEP }] }],
      },
    ],
  })
  const first = await load(archive(described, { 'bell-file.png': png }))
  const second = await load(zlibSync(message))
  expect([first.version, second.version]).toEqual(['1.0', '2.0'])
  expect(second).toEqual({ ...first, version: '2.0' })
  expect(first).toMatchObject({ videoSize: size, FPS: 10, frames: 2 })
  expect(first.images.bell).toBe(Buffer.from(png).toString('base64'))
  expect(first.sprites[0]?.frames[1]).toMatchObject({ alpha: 0, shapes: [{ pathArgs: rect }] })
})

test('Every broken file is reported', async () => {
  vi.spyOn(console, 'error').mockReturnValue()
  const broken = [
    strToU8('<html>'),
    zlibSync(strToU8('no message')),
    archive({}).subarray(0, 40),
    zipSync({ 'other.spec': new Uint8Array() }),
    zipSync({ 'movie.spec': strToU8('{') }),
    archive({ images: { bell: 'missing' } }),
  ]
  for (const file of broken) await expect(load(file)).rejects.toThrow()
})

/** What a path does to the surface, in words. */
function trace(path: Path): string {
  const steps: string[] = []
  const surface = new Proxy<Record<string, unknown>>(
    {},
    {
      get:
        (_, name) =>
        (...values: unknown[]) =>
          steps.push([String(name), ...values].join(' ')),
      set: (_, name, value) => Boolean(steps.push(`${String(name)}=${value}`)),
    },
  )
  path.draw(surface as unknown as Surface)
  return steps.filter((step) => !/^(save|restore|beginPath)/.test(step)).join(', ')
}

test.each([
  ['M10,20L30,40', 'moveTo 10 20, lineTo 30 40'],
  ['M10, 20 l-5-5Z', 'moveTo 10 20, lineTo 5 15, closePath'],
  ['m1 1h4v4H0V0', 'moveTo 1 1, lineTo 5 1, lineTo 5 5, lineTo 0 5, lineTo 0 0'],
  ['M1 1 A5 5 R7 X9 l1e1 0', 'moveTo 1 1, lineTo 11 1'],
  ['M9 9S1 2 3 4', 'moveTo 9 9, quadraticCurveTo 1 2 3 4'],
  [
    'M1 1c1 1 2 2 3 3s1 1 2 2q1 0 1 1',
    'moveTo 1 1, bezierCurveTo 2 2 3 3 4 4, bezierCurveTo 5 5 5 5 6 6, quadraticCurveTo 7 6 7 7',
  ],
])('The path %s is drawn as it says', (d, steps) => {
  expect(trace(new BezierPath(d))).toBe(steps)
})

test('Shapes have their colours, and corners no rounder than they can be', () => {
  const styles = { stroke: [1, 0.5, 0, 0.8], strokeWidth: 3 } as const
  const rect = trace(new RectPath(0, 0, 12, 40, 10, undefined, styles))
  expect(rect).toContain('strokeStyle=rgba(255, 127, 0, 0.8), fillStyle=transparent, lineWidth=3')
  expect(rect).toMatch(/moveTo 6 0, arcTo 12 0 12 40 6, .*, closePath, stroke$/)
  const ellipse = trace(new EllipsePath(10, 10, 10, 5))
  expect(ellipse).toMatch(/^moveTo 0 10, bezierCurveTo 0 7\.2\d+ 4\.4\d+ 5 10 5, /)
})

test.each([
  ['AspectFit', 300, 300, 28, 20, 'matrix(S, 0.0, 0.0, S, -136, -140)'],
  ['Fill', 100, 100, 200, 50, 'matrix(2, 0.0, 0.0, 0.5, 50, -25)'],
  ['AspectFit', 10, 10, 40, 20, { a: 2, d: 2, tx: 10, ty: 0 }],
  ['AspectFill', 10, 10, 40, 20, { a: 4, d: 4, tx: 0, ty: -10 }],
  ['Fill', 10, 10, 40, 20, { a: 4, d: 2, tx: 0, ty: 0 }],
] as const)(
  '%s brings %i × %i into %i × %i',
  (mode, width, height, areaWidth, areaHeight, told) => {
    const video = { width, height }
    const area = { width: areaWidth, height: areaHeight }
    const { surface, globalTransform, display } = fitInto(video, area, mode)
    if (typeof told !== 'string') {
      expect({ surface, globalTransform }).toMatchObject({ surface: area, globalTransform: told })
      return
    }
    expect(surface).toEqual(video)
    expect(display?.replaceAll(String(20 / 300), 'S')).toBe(told)
  },
)

test('The clock tells each frame of each round, and once that it is over', () => {
  vi.useFakeTimers()
  const play = (begin: (ticker: Ticker) => void, loops = 1) => {
    const ticker = Object.assign(new Ticker(), { endTime: 9, duration: 1000, loops })
    const frames: number[] = []
    let ended = 0
    ticker.onUpdate = (time) => frames.at(-1) !== Math.floor(time) && frames.push(Math.floor(time))
    ticker.onComleteHandler = () => ended++
    begin(ticker)
    vi.advanceTimersByTime(999 * loops)
    const isEarly = ended > 0
    vi.advanceTimersByTime(5000)
    return { frames: frames.join(''), isEarly, ended }
  }
  const once = { isEarly: false, ended: 1 }
  expect(play((ticker) => ticker.start())).toEqual({ frames: '012345678', ...once })
  expect(play((ticker) => ticker.start(), 2)).toEqual({ frames: '012345678012345678', ...once })
  expect(play((ticker) => ticker.reverse())).toEqual({ frames: '9876543210', ...once })
  const stopped = play((ticker) => {
    ticker.start()
    ticker.stop()
  })
  expect(stopped).toEqual({ frames: '0', isEarly: false, ended: 0 })
  vi.useRealTimers()
})
