import { getUnicodeLength } from '../../text/character-rule'

/** Of a channel's name, by the rule for texts of channels. */
export const LONGEST_NAME = 12
const LONGEST_NICKNAME = 9

/** What a channel could be called after its founder; nothing without a nickname. */
export function suggestName(nickname: string): string {
  const characters = Array.from(new Intl.Segmenter().segment(nickname), ({ segment }) => segment)
  if (characters.length === 0) return ''
  const whole = characters.length <= LONGEST_NICKNAME ? [`${nickname}的频道`] : []
  const shortened = Array.from(
    { length: LONGEST_NICKNAME },
    (_, cut) => `${characters.slice(0, LONGEST_NICKNAME - cut).join('')}...的频道`,
  )
  const fits = (name: string) => getUnicodeLength(name, true) <= LONGEST_NAME
  return [...whole, ...shortened].find(fits) ?? ''
}
