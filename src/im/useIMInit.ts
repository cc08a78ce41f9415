import { useEffect } from 'react'
import { useService } from '../services/service-look-up'
import { useLoginStore } from '../signin/my-user-info'
import { TimServices } from './tim-services'

/** Signs the user in to the chat, and again with each new token. */
export function useIMInit() {
  const tim = useService(TimServices)
  const token = useLoginStore('token')
  useEffect(() => {
    if (token) tim.login()
  }, [tim, token])
}
