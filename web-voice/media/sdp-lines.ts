/*
 * A session description is taken apart into its lines and put together again, each with CR LF. All
 * searches ask only whether a line contains a text.
 */

export const linesOf = (sdp: string) => sdp.replace(/\r\n$/, '').split('\r\n')

export const sdpOf = (lines: string[]) => lines.map((line) => `${line}\r\n`).join('')

export function find_line(lines: string[], needle: string, lowerCaseNeedle: string) {
  return lines.find((line) => line.includes(needle) && line.toLowerCase().includes(lowerCaseNeedle))
}

/** Of a line such as "a=rtpmap:111 opus/48000/2". */
export function get_codec_payload_type(line: string | undefined) {
  return line?.match(/a=rtpmap:(\d+) \w+\/\d+/)?.[1]
}

/** Of a line such as "a=rtcp-fb:111 nack". */
export function get_codec_payload_type_from_rtcpfb_line(line: string) {
  return line.match(/a=rtcp-fb:(\d+) \w+/)?.[1]
}

/** Puts a line after the first one that contains the needle. */
export function modify_sdp(lines: string[], needle: string, newLine: string): string[] {
  return changeFirst(lines, needle, (line) => [line, newLine])
}

export function replace_sdp(lines: string[], needle: string, newLine: string): string[] {
  return changeFirst(lines, needle, () => [newLine])
}

export function append_sdp(lines: string[], needle: string, addition: string): string[] {
  return changeFirst(lines, needle, (line) => [`${line};${addition}`])
}

function changeFirst(lines: string[], needle: string, change: (line: string) => string[]) {
  const index = lines.findIndex((line) => line.includes(needle))
  return lines.flatMap((line, position) => (position === index ? change(line) : [line]))
}

/** Names another feedback after every line that names the first one without the excluded one. */
export function find_line_and_modify_sdp(
  lines: string[],
  needle: string,
  word: string,
  excludedWord: string,
  newWord: string,
): string[] {
  return lines.flatMap((line) => {
    const words = line.toLowerCase()
    if (!line.includes(needle) || !words.includes(word) || words.includes(excludedWord)) return line
    const payloadType = get_codec_payload_type_from_rtcpfb_line(line)
    return payloadType ? [line, `a=rtcp-fb:${payloadType} ${newWord}`] : line
  })
}
