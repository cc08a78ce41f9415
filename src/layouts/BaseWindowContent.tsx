import { type ReactNode, useEffect } from 'react'
import { useRevalidator } from 'react-router'
import { useOnLogout } from '../services/useLoginState'
import { useAppDispatch } from '../state/app-hooks'
import { appReady } from '../state/page-actions'
import { useMyProfile } from './useMyProfile'

interface BaseWindowContentProps {
  className?: string | undefined
  children: ReactNode
}

/** Does what lasts as long as the window's content: it loads the user's profile. */
export function BaseWindowContent({ className, children }: BaseWindowContentProps) {
  const dispatch = useAppDispatch()
  useMyProfile()
  const { revalidate } = useRevalidator()
  // Rooms are closed to guests: their guards lead out of them, whoever ended the sign-in.
  useOnLogout(revalidate)
  useEffect(() => {
    dispatch(appReady())
  }, [dispatch])

  return <div className={className}>{children}</div>
}
