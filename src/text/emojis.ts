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

const pictures = import.meta.glob<string>('./emojis/*.svg', {
  eager: true,
  query: '?no-inline',
  import: 'default',
})

export const getEmojis = (): EmojiEntry[] =>
  NAMES.split(', ').map((entry) => {
    const [id = '', alt = ''] = entry.split(' ')
    return { id, alt, src: pictures[`./emojis/${id}.svg`] ?? '' }
  })

export const LOCAL_ARRAY_EMOJIS = getEmojis()
