import 'prosemirror-view/style/prosemirror.css'
import { EMOJI_CODES } from '../../src/text/emojis'

export * from '../../src/chat/editor/content'
export * from '../../src/chat/editor/surface'

// The pictures' own addresses hold in the page's bundle only, and a broken picture takes the caret in.
for (const emoji of EMOJI_CODES.values()) {
  emoji.src = 'data:image/svg+xml,<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 1 1"/>'
}
