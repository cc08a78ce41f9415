import { expect, test } from 'vitest'
import { storeActions } from '#common/store-actions'
import { channelSlice } from '../channels/visit/visited-channel'
import { titleBarSlice } from '../window/title-bar'

test('the bridge dispatches what the slices understand', () => {
  const ofSlices: Record<string, (payload: never) => unknown> = {
    ...titleBarSlice.actions,
    ...channelSlice.actions,
  }
  for (const [name, create] of Object.entries(storeActions)) {
    expect(create(1 as never)).toEqual(ofSlices[name]?.(1 as never))
  }
})
