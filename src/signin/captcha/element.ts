import { uniqueId } from '../../values/unique-id'

/** A place for one widget. */
export function addElement(): HTMLElement {
  const element = document.createElement('div')
  element.id = `geeTest_${uniqueId()}`
  document.body.append(element)
  return element
}
