interface Options {
  challenge: string
  api_server: string
}

type Callback = (...values: unknown[]) => void

/**
 * The captcha as pages load it: what this client uses of version 3 of the vendor's script. It runs
 * as source text, so it uses nothing but its own names.
 */
export function captchaScript(): void {
  const { protocol } = new URL((document.currentScript as HTMLScriptElement).src)

  const style = `
    .local-captcha { position: fixed; inset: 0; z-index: 2147483647; display: grid;
      place-items: center; background: rgb(0 0 0 / 40%); font: 14px/1.5 system-ui, sans-serif; }
    .local-captcha form { box-sizing: border-box; width: 300px; padding: 20px; border-radius: 8px;
      background: #2c2f36; color: #e4e7eb; box-shadow: 0 16px 48px rgb(0 0 0 / 55%); }
    .local-captcha label { display: block; }
    .local-captcha input { width: 100%; margin: 16px 0; accent-color: #8fb0f5; }
    .local-captcha button { padding: 0; border: 0; background: none; color: #b0b6c0; font: inherit;
      cursor: pointer; }
    .local-captcha :focus-visible { outline: 2px solid #8fb0f5; outline-offset: 2px; }`

  async function ask(options: Options, step: 'open' | 'solve'): Promise<unknown> {
    const response = await fetch(`${protocol}//${options.api_server}/captcha/${step}`, {
      method: 'POST',
      body: new URLSearchParams({ challenge: options.challenge }),
    })
    const { error, data } = await response.json()
    if (error !== 0) throw new Error(`The captcha answers with error ${error}`)
    return data
  }

  function createWidget(options: Options) {
    const callbacks: Record<string, Callback> = {}
    const tell = (event: string, ...values: unknown[]) => callbacks[event]?.(...values)
    let cover: HTMLElement | undefined
    let result: unknown = false

    const hide = () => {
      cover?.remove()
      cover = undefined
    }
    const close = () => {
      hide()
      tell('close')
    }
    async function solve() {
      try {
        result = await ask(options, 'solve')
        hide()
        tell('success')
      } catch (error) {
        hide()
        tell('error', error)
      }
    }
    function show() {
      cover = document.createElement('div')
      cover.className = 'local-captcha'
      cover.innerHTML = `
        <style>${style}</style>
        <form role="dialog" aria-modal="true" aria-label="安全验证">
          <label>请把滑块拖到最右边<input type="range" max="100" value="0" /></label>
          <button type="button">关闭验证</button>
        </form>`
      const slider = cover.querySelector('input') as HTMLInputElement
      const button = cover.querySelector('button') as HTMLButtonElement
      slider.oninput = () => {
        if (slider.value !== slider.max) return
        slider.disabled = true
        solve()
      }
      button.onclick = close
      cover.onkeydown = (event) => {
        event.stopPropagation()
        if (event.key === 'Escape') close()
        if (event.key !== 'Tab') return
        event.preventDefault()
        const next = document.activeElement === slider ? button : slider
        next.focus()
      }
      document.body.append(cover)
      slider.focus()
    }

    return {
      appendTo: () => {
        ask(options, 'open').then(
          () => tell('ready'),
          (error) => tell('error', error),
        )
      },
      onReady: (callback: Callback) => Object.assign(callbacks, { ready: callback }),
      onSuccess: (callback: Callback) => Object.assign(callbacks, { success: callback }),
      onError: (callback: Callback) => Object.assign(callbacks, { error: callback }),
      onClose: (callback: Callback) => Object.assign(callbacks, { close: callback }),
      verify: show,
      getValidate: () => result,
      reset: () => {
        result = false
      },
      destroy: hide,
    }
  }

  Object.assign(window, {
    initGeetest: (options: Options, whenBuilt: (widget: object) => void) =>
      whenBuilt(createWidget(options)),
  })
}
