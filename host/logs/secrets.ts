const NAME =
  '(?:token|password|passwd|pwd|secret(?:_?(?:id|key))?|signature|sig|cookie|authorization|' +
  'credential|(?<![a-z])(?:auth|sign))s?'

const secretName = new RegExp(`${NAME}$`, 'i')

/**
 * "token":"…" in JSON text, also where that is itself a value of JSON text and its quotes escaped.
 * Three times at most: a text with quotes of every depth would be read to its end for each of them.
 */
const inJson = new RegExp(
  String.raw`(${NAME}(\\{0,7})"\s*:\s*)(?!null|true|false|\2"\2")(?:\2"[^]*?(?<!\\)\2"|\{[^{}]*\}|\[[^[\]]*\]|[^\s,"{}[\]\\]+)`,
  'gi',
)
/** token=… in addresses, forms and cookies. */
const inQuery = new RegExp(String.raw`(${NAME}=)[^&\s"'\\;,)]+`, 'gi')
const inHeader = /((?:authorization|cookie): *)[^\r\n"'\\]+/gi

export const MASK = '***'

export const isSecretName = (name: string) => secretName.test(name)

const known = new Set<string>()

/** From now on the value is masked wherever it stands. */
export function keepSecret(value: unknown) {
  // Anything shorter would be found in harmless texts.
  if (typeof value === 'string' && value.length >= 8) known.add(value)
}

/** The text without known secrets, and without the values that stand behind names of secrets. */
export const maskSecrets = (text: string) =>
  [...known]
    .reduce((masked, secret) => masked.replaceAll(secret, MASK), text)
    .replace(inJson, `$1$2"${MASK}$2"`)
    .replace(inQuery, `$1${MASK}`)
    .replace(inHeader, `$1${MASK}`)
