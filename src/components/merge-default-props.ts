type WithDefaults<Props, Defaults> = Omit<Props, keyof Defaults> & {
  [Name in keyof Defaults]: Name extends keyof Props ? NonNullable<Props[Name]> : Defaults[Name]
}

/**
 * The properties, with the defaults in place of those that are absent or null: unlike the default
 * values of a parameter, this also covers fields that a server left empty.
 */
export function mergeDefaultProps<Props extends object, Defaults extends Partial<Props>>(
  props: Props,
  defaults: Defaults,
): WithDefaults<Props, Defaults> {
  const given = Object.entries(props).filter(([, value]) => value !== undefined && value !== null)
  return { ...props, ...defaults, ...Object.fromEntries(given) } as WithDefaults<Props, Defaults>
}
