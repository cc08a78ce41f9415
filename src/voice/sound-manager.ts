import { defaultLogger } from '../log/page-log'
import { Service } from '../signin/service-base'
import { selectIsAppIsInBackend } from '../window/title-bar'
import { selectSoundHintEntities, soundSlice } from './sound'
import { type HintSound, SOUND_CONFIG, SoundType } from './sounds'

const { hitPlay, hitTestVolume, initAll, toggleSetting } = soundSlice.actions

/** Plays the hint sounds that the user has left switched on. */
export class SoundManager extends Service {
  /** Unless it is forced, a sound is only for somebody who doesn't see the window. */
  soundPlay(sound: SoundType, force = false): void {
    defaultLogger.info('播放 sound', sound)
    const isOn = selectSoundHintEntities(this.getState())[sound]?.isHit
    if (isOn && (force || selectIsAppIsInBackend(this.getState()))) this.dispatch(hitPlay(sound))
  }

  /** Whatever is switched on or off. Volume 0 stands for that of all hint sounds. */
  palyTestSound(sound: SoundType = SoundType.新消息通知, volume = 0): void {
    this.dispatch(hitTestVolume(volume))
    this.dispatch(hitPlay(sound))
  }

  soundToggle({ urlKey }: Pick<HintSound, 'urlKey'>, isHit: boolean): void {
    this.dispatch(toggleSetting({ urlKey, isHit }))
  }

  /**
   * Takes over what has changed in the table, and leaves the user's switches.
   * @offered
   */
  soundInit(): void {
    const stored = selectSoundHintEntities(this.getState())
    this.dispatch(
      initAll(
        SOUND_CONFIG.map((sound) => ({
          ...sound,
          isHit: stored[sound.urlKey]?.isHit ?? sound.isHit,
        })),
      ),
    )
  }
}
