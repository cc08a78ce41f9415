import { createContext, type ReactNode, useContext, useState } from 'react'
import { useStore } from 'zustand'
import { createLoginStore, type LoginStore } from './login-store'

const LoginStoreContext = createContext<ReturnType<typeof createLoginStore> | undefined>(undefined)

export function LoginStoreProvider({ children }: { children: ReactNode }) {
  const [store] = useState(createLoginStore)
  return <LoginStoreContext value={store}>{children}</LoginStoreContext>
}

export function useLoginDialogStore<Value>(select: (store: LoginStore) => Value): Value {
  const store = useContext(LoginStoreContext)
  if (!store) throw new Error('Missing LoginStoreContext.Provider in the tree')
  return useStore(store, select)
}
