/** What people react with: the platform's own faces, by id. */
const KINDS = [
  ['点赞', '👍'],
  ['爱心', '❤️'],
  ['笑哭', '😂'],
  ['鼓掌', '👏'],
  ['庆祝', '🎉'],
  ['惊讶', '😮'],
  ['大哭', '😭'],
  ['生气', '😡'],
  ['抱抱', '🤗'],
  ['思考', '🤔'],
  ['墨镜', '😎'],
  ['困了', '😴'],
  ['没问题', '👌'],
  ['加油', '💪'],
  ['拜托', '🙏'],
  ['举手', '🙋'],
  ['骰子', '🎲'],
  ['奖杯', '🏆'],
  ['火', '🔥'],
  ['吃瓜', '🍉'],
  ['奶茶', '🧋'],
  ['干杯', '🍻'],
  ['早安', '🌞'],
  ['晚安', '🌙'],
] as const

export const REACTION_KINDS = KINDS.map(([name, face], index) => ({ id: index + 1, name, face }))

export const findKind = (id: number) => REACTION_KINDS.find((kind) => kind.id === id)

/** Others have some of the faces in black. */
const FONTS = 'Apple Color Emoji, Segoe UI Emoji, Noto Color Emoji'

export const drawFace = (face: string) =>
  '<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 32 32">' +
  `<text x="16" y="26" font-size="26" text-anchor="middle" font-family="${FONTS}">${face}</text></svg>`
