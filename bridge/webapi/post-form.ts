interface FormOptions {
  headers?: Record<string, string>
  /** Told how much of the form has left, from 0 to 1. `fetch` can't tell. */
  onProgress?: (done: number) => void
}

/** Posts a multipart form and gives the reply's JSON. */
export function postForm(
  address: string,
  form: FormData,
  { headers = {}, onProgress }: FormOptions = {},
): Promise<unknown> {
  return new Promise((resolve, reject) => {
    const request = new XMLHttpRequest()
    request.open('POST', address)
    for (const [name, value] of Object.entries(headers)) request.setRequestHeader(name, value)
    // Listening makes a request that browsers ask the server about first.
    if (onProgress) {
      request.upload.onprogress = ({ loaded, total }) => onProgress(total ? loaded / total : 0)
    }
    request.onload = () => {
      const { status, responseText } = request
      const isOk = status >= 200 && status < 300
      if (!isOk) return reject(new Error(`Request failed with status code ${status}`))
      try {
        resolve(JSON.parse(responseText))
      } catch {
        reject(new Error('The reply is not JSON'))
      }
    }
    request.onerror = () => reject(new Error('Network Error'))
    request.send(form)
  })
}
