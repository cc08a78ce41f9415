export interface EmojiEntry {
  /** Decimal text. */
  id: string
  /** In message text the emoji is this name in square brackets. */
  alt: string
  src: string
}

/** In the order of the emoji panel. */
const NAMES =
  '1 微笑, 2 花心, 3 哭笑, 4 惊讶, 5 眨眼笑, 6 推眼镜, 7 吃瓜, 8 呲牙, 9 得意, 10 害羞, 58 捂脸, 59 牛B, ' +
  '11 抠鼻, 12 怀疑, 13 抱抱, 14 亲亲, 15 调皮, 16 打哈欠, 17 大哭, 18 流口水, 19 眯眯眼, 20 失望, 21 惊恐, ' +
  '22 汗, 23 生气, 24 怒了, 25 财迷, 26 搞怪, 27 傲慢, 28 闭嘴, 29 苦笑, 30 说谎, 31 颠倒脸, 32 难过, ' +
  '33 666, 34 坏笑, 35 哇哦, 36 点赞, 37 鼓掌, 38 爱心, 39 加一, 40 狗头, 41 猫头, 42 100分, 43 VS, 44 错, ' +
  '45 对, 46 问号, 47 OK, 48 强壮, 49 Rock, 50 上, 51 左, 52 再见, 53 举拳头, 54 出拳, 55 看, 56 摊手女, ' +
  '57 摊手男'

const BRAND_NAMES =
  '101 笑了, 102 呲个大牙, 103 花心大萝卜, 104 撒娇, 105 眼睛尿尿了, 106 哭了, 107 讨厌啦, 108 翻白眼, ' +
  '109 晕了, 110 太亏贼了, 111 我刀呢, 112 阴险, 113 就这, 114 没眼看, 115 赞, 116 嘴一个, 117 一肚子坏水, ' +
  '118 害怕, 119 好气啊, 120 再见了您, 121 咒骂, 122 干杯, 123 摸头, 124 抱一个, 125 芜湖, 126 respect, ' +
  '127 听懂掌声, 128 已阅, 129 笑死我了, 130 草, 131 吃瓜群众, 132 偷笑, 133 指你, 134 依托答辩, 135 吐了, ' +
  '136 叹气, 137 祈祷, 138 滚, 139 石化, 140 裂开, 141 柠檬, 142 马住, 143 小丑'

const pictures = import.meta.glob<string>(['./emojis/*.svg', './zvemojis/*.svg'], {
  eager: true,
  query: '?no-inline',
  import: 'default',
})

const readSet = (names: string, folder: string): EmojiEntry[] =>
  names.split(', ').map((entry) => {
    const [id = '', alt = ''] = entry.split(' ')
    return { id, alt, src: pictures[`./${folder}/${id}.svg`] ?? '' }
  })

export const getEmojis = () => readSet(NAMES, 'emojis')

export const LOCAL_ARRAY_EMOJIS = getEmojis()

export const LOCAL_ARRAY_ZVEMOJIS = readSet(BRAND_NAMES, 'zvemojis')

/** What stands for the emoji in message text. */
export const emojiCode = ({ alt }: Pick<EmojiEntry, 'alt'>) => `[${alt}]`

export type EmojiCodes = ReadonlyMap<string, EmojiEntry>

/** By code; of two emoji with one name the first counts. */
export const toEmojiCodes = (emojis: readonly EmojiEntry[]): EmojiCodes =>
  new Map(emojis.toReversed().map((emoji) => [emojiCode(emoji), emoji]))

export const EMOJI_CODES = toEmojiCodes([...LOCAL_ARRAY_ZVEMOJIS, ...LOCAL_ARRAY_EMOJIS])
