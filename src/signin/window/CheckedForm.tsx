import { type ReactNode, type SubmitEvent, useState } from 'react'
import { Button } from '../../components/Button/Button'
import { Spinner } from '../../components/Spinner/Spinner'
import styles from './CheckedForm.module.css'
import type { Fields } from './fields/useFields'
import { LoginErrorTip, type ServerFailure } from './LoginErrorTip'

export interface CheckedFormProps<Values extends object> {
  name: string
  fields: Fields<Values>
  isHidden?: boolean
  isBusy: boolean
  /** What the form does, as its button names it. */
  task: string
  /** Completes with the platform's refusal, if there was one. */
  onSubmit: (values: Values) => Promise<ServerFailure | undefined>
  /** Under the button. */
  links: ReactNode
  children: ReactNode
}

/** Submits only what meets its rules, and says below the fields why it doesn't go on. */
export function CheckedForm<Values extends object>({
  name,
  fields,
  isHidden = false,
  isBusy,
  task,
  onSubmit,
  links,
  children,
}: CheckedFormProps<Values>) {
  const [refusal, setRefusal] = useState<{ values: Values; failure: ServerFailure }>()
  // A refusal is about what was sent: it goes with the first change.
  const failure = refusal?.values === fields.values ? refusal.failure : undefined

  const submit = async (event: SubmitEvent<HTMLFormElement>) => {
    event.preventDefault()
    const form = event.currentTarget
    if (isBusy) return
    const wrong = fields.check()
    if (wrong) {
      findField(form, wrong)?.focus()
      return
    }
    setRefusal(undefined)
    const { values } = fields
    const refused = await onSubmit(values)
    if (!refused) return
    setRefusal({ values, failure: refused })
    // The next thing typed replaces what was refused.
    const last = findField(form, fields.names.at(-1))
    last?.focus()
    last?.select()
  }

  return (
    <form name={name} className={styles.form} hidden={isHidden} noValidate onSubmit={submit}>
      <div className={styles.fields}>{children}</div>
      <LoginErrorTip {...failure} message={fields.message} />
      <Button type="submit" className={styles.submit} borderRadius={8} disabled={isBusy}>
        {isBusy ? (
          <span className={styles.busy}>
            <Spinner /> {task}中...
          </span>
        ) : (
          task
        )}
      </Button>
      <div className={styles.links}>{links}</div>
    </form>
  )
}

function findField(form: HTMLFormElement, name = '') {
  const field = form.elements.namedItem(name)
  return field instanceof HTMLInputElement ? field : undefined
}
