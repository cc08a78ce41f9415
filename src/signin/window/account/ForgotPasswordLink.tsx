/*
 * Links to the password recovery page of the main site and reports each click together with the id
 * that the surrounding form passed in.
 */
import { signInDots } from '../../sign-in-dots'
import { SiteLink } from '../SiteLink'

interface ForgotPasswordLinkProps {
  /** Which form it stands in, for the statistics. */
  _lt_click_id: string
}

export function ForgotPasswordLink({ _lt_click_id }: ForgotPasswordLinkProps) {
  return (
    <SiteLink
      path="/member/findpassword"
      onClick={() => signInDots.Point_200500J01019_Click_dot({ _com_type: '1', _lt_click_id })}
    >
      忘记密码?
    </SiteLink>
  )
}
