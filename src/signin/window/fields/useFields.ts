import { useState } from 'react'

type Rules<Values> = { [Name in keyof Values]: (value: Values[Name]) => string }

export type Fields<Values extends object> = ReturnType<typeof useFields<Values>>

/**
 * The values of a form, each with the rule that says what is wrong with it. A field is held to its
 * rule from the first time that it was checked.
 */
export function useFields<Values extends object>(initial: Values, rules: Rules<Values>) {
  const [values, setValues] = useState(initial)
  const [checked, setChecked] = useState<(keyof Values)[]>([])
  const names = Object.keys(rules) as (keyof Values & string)[]
  const findWrong = (among: (keyof Values)[]) =>
    names.find((name) => among.includes(name) && rules[name](values[name]))

  const wrong = findWrong(checked)
  return {
    names,
    values,
    /** What is wrong with the first field that is. */
    message: wrong ? rules[wrong](values[wrong]) : '',
    field: <Name extends keyof Values & string>(name: Name) => ({
      name,
      value: values[name],
      onChange: (value: Values[Name]) => setValues((latest) => ({ ...latest, [name]: value })),
      hasError: checked.includes(name) && rules[name](values[name]) !== '',
    }),
    /** Gives the first of these fields that is wrong. */
    check(among: (keyof Values)[] = names) {
      setChecked((known) => [...new Set([...known, ...among])])
      return findWrong(among)
    },
  }
}

export const required = (message: string) => (text: string) => (text ? '' : message)
