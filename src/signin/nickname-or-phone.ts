const MAINLAND_PHONE = /^(?:\+86[\s-]*)?(1(?:[\s-]*\d){10})$/

/** The name that the passport knows for what was typed. It knows phone numbers as digits alone. */
export function toNicknameOrPhone(typed: string): string {
  const name = typed.trim()
  return MAINLAND_PHONE.exec(name)?.[1]?.replace(/\D/g, '') ?? name
}
