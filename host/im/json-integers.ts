declare global {
  interface BigInt {
    toJSON(): string
  }
}

/** JSON has no form for the engine's 64-bit integers: without this, writing one throws. */
export function writeIntegersAsText() {
  BigInt.prototype.toJSON = function () {
    return this.toString()
  }
}
