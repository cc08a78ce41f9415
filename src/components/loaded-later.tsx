import { type ComponentType, type ReactNode, useEffect, useReducer } from 'react'

/**
 * A component whose code is no part of the page's start. Once that is there, the component is drawn
 * at once, where React's `lazy` would begin with the fallback and keep it for 300 ms.
 */
export function loadedLater<Props extends object>(load: () => Promise<ComponentType<Props>>) {
  let Loaded: ComponentType<Props> | undefined
  let loading: Promise<void> | undefined
  const prepare = () => {
    loading ??= load().then((component) => {
      Loaded = component
    })
    return loading
  }

  // biome-ignore lint/correctness/noComponentHookFactories: it is called once for each module
  function Later({ fallback, ...props }: Props & { fallback?: ReactNode }) {
    const [, redraw] = useReducer((count: number) => count + 1, 0)
    const isMissing = !Loaded
    useEffect(() => {
      if (isMissing) prepare().then(redraw)
    }, [isMissing])
    return Loaded ? <Loaded {...(props as unknown as Props)} /> : fallback
  }
  return Object.assign(Later, { prepare })
}
