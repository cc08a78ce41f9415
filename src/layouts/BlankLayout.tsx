import { Outlet } from 'react-router'

/** Stands for a moment at an address that leads nowhere. */
export function BlankLayout() {
  return <Outlet />
}
