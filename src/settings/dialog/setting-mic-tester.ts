import { MicVolumeTester } from '../../voice/microphone-test/mic-volume-tester'

/** The dialog's own: it stops when the dialog closes. */
export const settingMicTester = new MicVolumeTester()
