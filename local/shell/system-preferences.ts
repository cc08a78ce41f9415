import { application } from './application.ts'

type Medium = 'microphone' | 'camera' | 'screen'
type Access = ReturnType<Electron.SystemPreferences['getMediaAccessStatus']>

/** What the person has allowed; a test changes it to be refused. */
export const mediaAccess: Record<Medium, Access> = {
  microphone: 'granted',
  camera: 'granted',
  screen: 'granted',
}

function getMediaAccessStatus(medium: Medium): Access {
  return mediaAccess[medium]
}

async function askForMediaAccess(medium: 'microphone' | 'camera'): Promise<boolean> {
  if (mediaAccess[medium] === 'not-determined') mediaAccess[medium] = 'granted'
  return mediaAccess[medium] === 'granted'
}

/** As in Electron, a system without such permissions has no such methods. */
export const systemPreferences: Partial<
  Pick<Electron.SystemPreferences, 'getMediaAccessStatus' | 'askForMediaAccess'>
> = {
  get getMediaAccessStatus() {
    return application.os === 'linux' ? undefined : getMediaAccessStatus
  },
  get askForMediaAccess() {
    return application.os === 'darwin' ? askForMediaAccess : undefined
  },
}
