import type { ComponentProps } from 'react'
import { getSetting } from '../../services/settings'

interface SiteLinkProps extends Omit<ComponentProps<'a'>, 'href'> {
  path: string
}

/** Opens a page of the main site in the browser. */
export function SiteLink({ path, ...link }: SiteLinkProps) {
  const { href } = new URL(path, getSetting('MAIN_URL'))
  return <a {...link} href={href} target="_blank" rel="noreferrer" />
}
