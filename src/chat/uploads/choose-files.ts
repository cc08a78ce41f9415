interface Choice {
  accept: string
  multiple: boolean
}

/** Lets the user choose files of his computer; nothing where he thinks better of it. */
export function chooseFiles({ accept, multiple }: Choice): Promise<File[] | undefined> {
  return new Promise((resolve) => {
    const input = document.createElement('input')
    Object.assign(input, { type: 'file', accept, multiple })
    input.onchange = () => resolve([...(input.files ?? [])])
    input.oncancel = () => resolve(undefined)
    input.click()
  })
}
