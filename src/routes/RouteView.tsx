import { createContext, type ReactNode, useContext, useEffect, useState } from 'react'
import { Navigate, useLoaderData } from 'react-router'
import { RedirectError } from './route-errors'
import type { RouteLoad } from './route-load'

interface RouteViewProps {
  children: ReactNode
  /** Stands for the content until its load is through. */
  loadingElement?: ReactNode
  errorElement: ReactNode
}

const RouteFailure = createContext<unknown>(undefined)

/** Why the route around this can't be shown. */
export const useRouteFailure = () => useContext(RouteFailure)

/** A route's content, as soon as its load is through. */
export function RouteView({ children, loadingElement, errorElement }: RouteViewProps) {
  const load = useLoaderData<RouteLoad>()
  const outcome = useOutcome(load)
  if (!outcome) return loadingElement
  const { failure } = outcome
  if (failure === undefined) {
    return (
      <Entered key={load.id} onEntered={load.afterRouteEnter}>
        {children}
      </Entered>
    )
  }
  const redirectTo = failure instanceof RedirectError && failure.payload.redirectTo
  if (redirectTo) return <Navigate to={redirectTo} replace />
  return <RouteFailure value={failure}>{errorElement}</RouteFailure>
}

interface Outcome {
  id: number
  failure?: unknown
}

/**
 * Followed by hand: a suspense boundary holds content back for 300 ms once it has shown that it is
 * loading, and keeps the old route's content while the router changes to the new one.
 */
function useOutcome({ id, loaded }: RouteLoad): Outcome | undefined {
  const [outcome, setOutcome] = useState<Outcome>()
  useEffect(() => {
    loaded.then(
      () => setOutcome({ id }),
      (failure) => setOutcome({ id, failure }),
    )
  }, [id, loaded])
  return outcome?.id === id ? outcome : undefined
}

function Entered({ onEntered, children }: { onEntered: () => void; children: ReactNode }) {
  useEffect(() => onEntered(), [onEntered])
  return children
}
