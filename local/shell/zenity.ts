/** How the desktop's dialog tool is asked for Electron's dialogs. */

export function messageBoxArguments(
  options: Electron.MessageBoxOptions,
  buttons: string[],
): string[] {
  // Without a detail the message stands alone, with no blank lines after it.
  const text = [options.message, options.detail].filter(Boolean).join('\n\n')
  return [
    '--question',
    '--no-markup',
    '--switch',
    `--title=${options.title ?? ''}`,
    `--text=${text}`,
    ...buttons.map((label) => `--extra-button=${label}`),
  ]
}

function fileArguments(options: Electron.OpenDialogOptions | Electron.SaveDialogOptions): string[] {
  const filters = (options.filters ?? []).map(({ name, extensions }) => {
    // The name "Images" with png and jpg becomes "Images | *.png *.jpg". A bare "*" stays as it
    // is, because "*.*" would leave out names without a dot.
    const patterns = extensions.map((extension) => (extension === '*' ? '*' : `*.${extension}`))
    return `--file-filter=${name} | ${patterns.join(' ')}`
  })
  return [
    '--file-selection',
    `--title=${options.title ?? ''}`,
    ...(options.defaultPath ? [`--filename=${options.defaultPath}`] : []),
    ...filters,
  ]
}

export function openFileArguments(options: Electron.OpenDialogOptions): string[] {
  // Several chosen paths are printed one per line: the separator is a real line break, which is
  // rarer in file names than the tool's usual "|".
  const properties = options.properties ?? []
  return [
    ...fileArguments(options),
    ...(properties.includes('openDirectory') ? ['--directory'] : []),
    ...(properties.includes('multiSelections') ? ['--multiple', '--separator=\n'] : []),
  ]
}

export function saveFileArguments(options: Electron.SaveDialogOptions): string[] {
  return [...fileArguments(options), '--save', '--confirm-overwrite']
}
