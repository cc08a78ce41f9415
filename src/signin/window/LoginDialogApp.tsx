import { LoginDialogBody } from './LoginDialogBody'
import { LoginStoreProvider } from './store/LoginStoreProvider'

export default function LoginDialogApp() {
  return (
    <LoginStoreProvider>
      <LoginDialogBody />
    </LoginStoreProvider>
  )
}
