import { useCallback, useEffect, useState } from 'react'
import { LoginEvents } from '#common/ipc/sign-in'
import { Loading } from '../components/Loading/Loading'
import { notify } from '../components/ToastHost/notify'
import { clientCodeToLogin, getCodeFromClient, getPCClientUserInfo } from '../signin/quick-login'
import { useLockFn } from '../timing/useLockFn'

/** Takes over the sign-in of the platform's client on this computer whenever the host asks for it. */
export function PcClientSignIn() {
  const [isRunning, setRunning] = useState(false)
  const run = useLockFn(
    useCallback(async () => {
      setRunning(true)
      // Nobody asked for this attempt, so only a refusal is worth a word.
      await signInThroughPcClient().catch(() => {})
      setRunning(false)
    }, []),
  )
  useEffect(() => {
    api.waitLoginDataReady().then(({ needAutoLoginByPCClient }) => {
      if (needAutoLoginByPCClient) run()
    })
    return hostChannel.on(LoginEvents.AUTO_LOGIN_BY_PCCLIENT, () => void run())
  }, [run])

  return isRunning && <Loading content="登录中..." />
}

async function signInThroughPcClient() {
  const { pcClient } = await getPCClientUserInfo()
  if (!pcClient) return
  const { error, data } = await getCodeFromClient('pcClient', pcClient.port)
  if (error !== 0 || !data?.is_login || !data.code) return
  const reply = await clientCodeToLogin(data.code)
  if (reply.error === 0 && reply.data) await api.loginSuccess(reply.data)
  else notify('info', reply.msg || '网络异常，请稍后再试')
}
