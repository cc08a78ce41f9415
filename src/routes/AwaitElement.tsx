import { type ReactNode, useEffect, useReducer } from 'react'
import { Navigate, useLoaderData } from 'react-router'
import { RedirectError } from '../services/route-errors'
import { RouteFailure, useRouteFailure } from '../services/route-failure'
import type { RouteLoad } from './route-load'

interface AwaitElementProps {
  children: ReactNode
  /** Stands for the content until its load is through. */
  fallback?: ReactNode
  errorElement: ReactNode
}

/**
 * A route's content, as soon as its load is through. No suspense boundary: one that has shown its
 * fallback holds the content back for 300 ms.
 */
export function AwaitElement({ children, fallback, errorElement }: AwaitElementProps) {
  const load = useLoaderData<RouteLoad>()
  const [, redraw] = useReducer((count: number) => count + 1, 0)
  useEffect(() => {
    load.loaded.then(redraw, redraw)
  }, [load])

  if (!load.outcome) return fallback
  const { failure } = load.outcome
  return failure === undefined ? (
    <ResolvedWithChildren key={load.id} afterRouteEnter={load.afterRouteEnter}>
      {children}
    </ResolvedWithChildren>
  ) : (
    <RouteFailure value={failure}>
      <RouteErrorBoundary errorElement={errorElement} />
    </RouteFailure>
  )
}

function ResolvedWithChildren({
  afterRouteEnter,
  children,
}: Pick<RouteLoad, 'afterRouteEnter'> & { children: ReactNode }) {
  useEffect(() => afterRouteEnter(), [afterRouteEnter])
  return children
}

function RouteErrorBoundary({ errorElement }: { errorElement: ReactNode }) {
  const failure = useRouteFailure()
  const redirectTo = failure instanceof RedirectError && failure.payload.redirectTo
  return redirectTo ? <Navigate to={redirectTo} replace /> : errorElement
}
