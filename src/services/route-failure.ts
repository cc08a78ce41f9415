import { createContext, useContext } from 'react'

export const RouteFailure = createContext<unknown>(undefined)

/** Why the route around this can't be shown. */
export const useRouteFailure = () => useContext(RouteFailure)
