/*
 * Checks which network address becomes the device id, with made-up interfaces in place of the
 * computer's own.
 */
import { type NetworkInterfaceInfo, networkInterfaces } from 'node:os'
import { expect, test, vi } from 'vitest'
import { getDeviceID, getMacAddress } from './device-id'

vi.mock('node:os', () => ({ networkInterfaces: vi.fn() }))

const none = '00:00:00:00:00:00'

// In the third case 以太网 has only zeros and so does the first entry of `eth0`, so the second entry
// of `eth0` wins. In the fourth neither wired name helps, and any interface will do.
test.each([
  [{ lo: [none], wlan0: ['0a:00:00:00:00:01'], eth0: ['0a:00:00:00:00:02'] }, '0A:00:00:00:00:02'],
  [{ eth0: ['0a:00:00:00:00:02'], 以太网: ['0a:00:00:00:00:03'] }, '0A:00:00:00:00:03'],
  [{ 以太网: [none], eth0: [none, '0a:00:00:00:00:02'] }, '0A:00:00:00:00:02'],
  [{ 以太网: [none], lo: [none], wlan0: ['0a:00:00:00:00:01'] }, '0A:00:00:00:00:01'],
  [{ lo: [none] }, ''],
])('the device id of %j is "%s"', (interfaces, id) => {
  vi.mocked(networkInterfaces).mockReturnValue(
    Object.fromEntries(
      Object.entries(interfaces).map(([name, macs]) => [
        name,
        macs.map((mac) => ({ mac }) as NetworkInterfaceInfo),
      ]),
    ),
  )
  expect(getDeviceID()).toBe(id)
  // An unknown name gives nothing; it doesn't fall back to the other interfaces.
  expect(getMacAddress('missing')).toBe('')
})
