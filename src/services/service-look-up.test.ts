import { expect, test } from 'vitest'
import { getSingleInstance } from './service-look-up'

test('a service is built once, with those it holds', () => {
  let built = 0
  class Clock {
    constructor() {
      built++
    }
  }
  class Alarm {
    readonly clock = getSingleInstance(Clock)
  }
  expect(getSingleInstance(Alarm)).toBe(getSingleInstance(Alarm))
  expect(getSingleInstance(Alarm).clock).toBe(getSingleInstance(Clock))
  expect(built).toBe(1)
})

test('services that need each other while being built are named, not built for ever', () => {
  class Hen {
    readonly egg: unknown = getSingleInstance(Egg)
  }
  class Egg {
    readonly hen: unknown = getSingleInstance(Hen)
  }
  expect(() => getSingleInstance(Hen)).toThrow('Hen → Egg → Hen')
  expect(() => getSingleInstance(Egg)).toThrow('Egg → Hen → Egg')
})
