import type { ReactNode } from 'react'
import { createHashRouter, type RouteObject } from 'react-router'
import { EmptyPlaceholder } from '../layouts/EmptyPlaceholder'
import { registeNavigate } from '../services/navigation'
import { AwaitElement } from './AwaitElement'
import { makeLoader, type RouteSteps } from './route-load'

export interface RouteDefinition extends RouteSteps {
  path?: string
  index?: true
  element?: ReactNode
  errorElement?: ReactNode
  /** Shown while the guard and the step before entering run. */
  loadingElement?: ReactNode
  children?: RouteDefinition[]
}

export function createRouter(table: RouteDefinition[]) {
  const router = createHashRouter(generateRoutes(table))
  registeNavigate(router.navigate)
  return router
}

export const generateRoutes = (table: RouteDefinition[]): RouteObject[] => table.map(toRoute)

function toRoute(definition: RouteDefinition): RouteObject {
  const { index, path, children, element, errorElement, loadingElement, ...steps } = definition
  const common = { path, element, errorElement }
  // Loaders run again whenever the query changes, and channel routes carry one. A layout without
  // steps has no loader, or it would be drawn anew with every click.
  if (Object.values(steps).some(Boolean)) {
    const failure = errorElement ?? <EmptyPlaceholder tips="网络异常，请稍后再试" />
    Object.assign(common, {
      loader: makeLoader(steps),
      element: (
        <AwaitElement fallback={loadingElement} errorElement={failure}>
          {element}
        </AwaitElement>
      ),
    })
  }
  return index
    ? { ...common, index }
    : { ...common, children: children && generateRoutes(children) }
}
