export { createElement } from 'react'
export { calcComponentHeight } from '../../src/text/component-height'
