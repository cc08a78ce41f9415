import { success } from '../envelope'
import type { Feature } from '../hosts'
import { unsigned } from '../signed-requests'

/** Which conversions each picture host offers. */
export const pictureSizes: Feature = {
  main(host, { addresses }) {
    host.get('/wgapi/live/livetool/mhome/resizeConfig', unsigned, () =>
      success({ resize: { [new URL(addresses.main).host]: { fixed: ['giflive2mp4'] } } }),
    )
  },
}
