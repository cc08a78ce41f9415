import { type ReactNode, useEffect } from 'react'
import { useLoginStateSync } from '../services/useLoginState'
import { useAppDispatch } from '../state/app-hooks'
import { appReady } from '../state/page-actions'
import { useMyProfile } from './useMyProfile'

interface BaseWindowContentProps {
  className?: string | undefined
  children: ReactNode
}

/** Does what lasts as long as the window's content: it follows the sign-in and loads the profile. */
export function BaseWindowContent({ className, children }: BaseWindowContentProps) {
  const dispatch = useAppDispatch()
  useLoginStateSync()
  useMyProfile()
  useEffect(() => {
    dispatch(appReady())
  }, [dispatch])

  return <div className={className}>{children}</div>
}
