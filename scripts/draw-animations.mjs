// Draws the animations that ship with the pages: node scripts/draw-animations.mjs

import { writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { zlibSync } from 'fflate'
import { PbfWriter } from 'pbf'
import {
  LineCap,
  LineJoin,
  ShapeType,
  writeMovieEntity,
} from '../src/components/zv-svgaplayer/movie.js'
import { repository } from './targets.mjs'

/** @typedef {import('../src/components/zv-svgaplayer/movie.js').FrameEntity} FrameEntity */
/** @typedef {import('pbf').DeepPartial<FrameEntity>} Frame */

/** They are drawn on a grid of points and shown at that size: four pixels for each keep them sharp. */
const SHARPNESS = 4
const scaled = { a: SHARPNESS, d: SHARPNESS }

/**
 * @param {string} path
 * @param {{ width: number, height: number, fps: number, frames: number }} size
 * @param {{ imageKey: string, matteKey?: string, draw: (frame: number) => Frame }[]} layers
 */
function write(path, { width, height, fps, frames }, layers) {
  const writer = new PbfWriter()
  const params = { viewBoxWidth: width * SHARPNESS, viewBoxHeight: height * SHARPNESS, fps, frames }
  const sprites = layers.map(({ draw, ...layer }) => ({
    ...layer,
    frames: Array.from({ length: frames }, (_, frame) => ({
      alpha: 1,
      transform: scaled,
      ...draw(frame),
    })),
  }))
  writeMovieEntity({ version: '2.0', params, sprites }, writer)
  writeFileSync(join(repository, path), zlibSync(writer.finish(), { level: 9 }))
}

const white = { r: 1, g: 1, b: 1, a: 1 }
const green = { r: 0x6c / 255, g: 0xcb / 255, b: 0x9a / 255, a: 1 }
const round = { lineCap: LineCap.LineCap_ROUND, lineJoin: LineJoin.LineJoin_ROUND }

/** A pointer that clicks, and the ring that spreads from there. */
const CLICK = { width: 28, height: 20, fps: 20, frames: 28 }
const CLICKED_AT = 6
write('src/members/try-hint.svga', CLICK, [
  {
    imageKey: 'ring',
    draw(frame) {
      const progress = Math.max(0, frame - CLICKED_AT) / (CLICK.frames - CLICKED_AT)
      const radius = 2 + 6 * Math.sqrt(progress)
      const ellipse = { x: 12, y: 8.5, radiusX: radius, radiusY: radius }
      const styles = { stroke: white, strokeWidth: 1.5 }
      const alpha = progress > 0 ? 1 - progress : 0
      return { alpha, shapes: [{ type: ShapeType.ELLIPSE, ellipse, styles }] }
    },
  },
  {
    imageKey: 'pointer',
    draw(frame) {
      const away = Math.min(1, Math.abs(frame - CLICKED_AT) / 5) * 1.5
      const shape = { d: 'M12 8.5L12 18L14.4 15.9L16 19L17.8 18.1L16.3 15L19.4 14.7Z' }
      const transform = { a: 1, d: 1, tx: away, ty: away }
      const styles = { fill: white, stroke: white, strokeWidth: 0.75, ...round }
      return { shapes: [{ type: ShapeType.SHAPE, shape, styles, transform }] }
    },
  },
])

/** A microphone that fills and empties like a voice. */
const TALK = { width: 24, height: 24, fps: 15, frames: 150 }
const CAPSULE = { x: 8.75, y: 3, width: 6.5, height: 11, cornerRadius: 3.25 }
write('src/voice-room/status-bar/speaking.svga', TALK, [
  {
    imageKey: 'level.matte',
    draw: () => ({
      shapes: [{ type: ShapeType.RECT, rect: CAPSULE, styles: { fill: green } }],
    }),
  },
  {
    imageKey: 'level',
    matteKey: 'level.matte',
    draw(frame) {
      const turn = (frame / TALK.frames) * 2 * Math.PI
      const level = 0.5 + 0.25 * Math.sin(turn * 13) + 0.2 * Math.sin(turn * 7 + 1)
      const height = CAPSULE.height * level
      const rect = { ...CAPSULE, y: CAPSULE.y + CAPSULE.height - height, height, cornerRadius: 0 }
      return { shapes: [{ type: ShapeType.RECT, rect, styles: { fill: green } }] }
    },
  },
  {
    imageKey: 'microphone',
    draw() {
      const styles = { stroke: green, strokeWidth: 1.75, ...round }
      const stand =
        'M5.25 11.25C5.25 14.98 8.27 18 12 18C15.73 18 18.75 14.98 18.75 11.25M12 18L12 21'
      return {
        shapes: [
          { type: ShapeType.RECT, rect: CAPSULE, styles },
          { type: ShapeType.SHAPE, shape: { d: stand }, styles },
        ],
      }
    },
  },
])
