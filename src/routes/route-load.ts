import type { LoaderFunctionArgs } from 'react-router'
import { RedirectError } from '../services/route-errors'
import type { AppStore } from '../start/create-store'
import { getStore } from '../store/app-store'
import { startedPage } from '../store/started-page'

type Params = Record<string, string | undefined>

export interface RouteLoaderContext {
  store: AppStore
  /** Aborted as soon as a newer load begins. */
  singal: AbortSignal
  params: Params
  query: Record<string, string>
  /** Those of the last load that completed. */
  prevParams: Params
  prevQuery: Record<string, string>
}

type RouteStep = (params: Params, context: RouteLoaderContext) => unknown

export interface RouteSteps {
  /**
   * A text leads there instead and the empty text refuses; any other value passes if it is
   * true-like, and leads back if not.
   */
  routeGurad?: RouteStep
  beforeRouteEnter?: RouteStep
  /** Runs once the content is shown. */
  afterRouteEnter?: RouteStep
}

export interface RouteLoad {
  id: number
  loaded: Promise<true>
  /** Known as soon as it is through, so that nobody sees a route load that is ready. */
  outcome?: { failure?: unknown }
  afterRouteEnter(): void
}

/**
 * One reason for all: a new one would remember by whom it was made, and through him the load before,
 * so that none would ever be forgotten.
 */
const OVERTAKEN = new DOMException('A newer load has begun', 'AbortError')

let newest = { id: 0, controller: new AbortController() }
let last = { path: '', params: {} as Params, query: {} as Record<string, string> }

/**
 * The route's loader. It answers at once, so that the route can show that it is loading; the newest
 * load wins, and an older one ends without effects.
 */
export function makeLoader({ routeGurad, beforeRouteEnter, afterRouteEnter }: RouteSteps) {
  return ({ params, request }: LoaderFunctionArgs): RouteLoad => {
    newest.controller.abort(OVERTAKEN)
    newest = { id: newest.id + 1, controller: new AbortController() }
    const { id, controller } = newest
    const { signal: singal } = controller
    const { pathname: path, searchParams } = new URL(request.url)
    const query = Object.fromEntries(searchParams)
    const toContext = (): RouteLoaderContext => ({
      store: getStore(),
      singal,
      params,
      query,
      prevParams: last.params,
      prevQuery: last.query,
    })

    const load = async (): Promise<true> => {
      await startedPage
      const context = toContext()
      const verdict = routeGurad ? await routeGurad(params, context) : true
      if (singal.aborted) return true
      if (!judgeIsGuardPass(verdict)) throw toRefusal(verdict, path, last.path)
      await beforeRouteEnter?.(params, context)
      if (!singal.aborted) last = { path, params, query }
      return true
    }
    const routeLoad: RouteLoad = {
      id,
      loaded: load(),
      afterRouteEnter() {
        if (!singal.aborted) afterRouteEnter?.(params, toContext())
      },
    }
    routeLoad.loaded.then(
      () => {
        routeLoad.outcome = {}
      },
      (failure) => {
        routeLoad.outcome = { failure }
      },
    )
    return routeLoad
  }
}

export const judgeIsGuardPass = (verdict: unknown): boolean =>
  Boolean(verdict) && typeof verdict !== 'string'

export function toRefusal(verdict: unknown, path: string, lastPath: string): RedirectError {
  const target = typeof verdict === 'string' ? verdict : lastPath
  return target && target !== path
    ? new RedirectError('跳转中...', { redirectTo: target })
    : new RedirectError('暂无权限')
}
