import { useEffect, useState } from 'react'
import * as v from 'valibot'
import { LatestLoad } from '../services/latest-load'
import { useAppDispatch } from '../state/app-hooks'
import { UserSliceAction, useLoginStore } from '../state/user/my-user-info'
import { http } from '../webapi/http'

const Profile = v.object({
  uid: v.union([v.string(), v.number()]),
  username: v.nullish(v.string(), ''),
  nickname: v.nullish(v.string(), ''),
  avatar: v.nullish(v.object({ middle: v.nullish(v.string(), '') }), {}),
  phone_status: v.nullish(v.union([v.string(), v.number()]), 0),
  mobile_phone: v.nullish(v.string(), ''),
})

/** Loads the user's profile once for every token. */
export function useMyProfile() {
  const dispatch = useAppDispatch()
  const token = useLoginStore('token')
  const [profiles] = useState(() => new LatestLoad())
  useEffect(() => {
    if (!token) return
    const isWanted = profiles.start()
    http
      .get('/Virovo/member/myinfo', { params: { token } })
      .then(({ error, data }) => {
        const profile = v.safeParse(Profile, data)
        if (!isWanted() || error !== 0 || !profile.success) return
        const { uid, username, nickname, avatar, phone_status, mobile_phone } = profile.output
        dispatch(
          UserSliceAction.updateUserInfo({
            uid,
            uName: username,
            nickname,
            avatar: avatar.middle,
            phoneStatus: Number(phone_status),
            mobilePhone: mobile_phone,
          }),
        )
      })
      // The profile that is known stays until the next token.
      .catch(() => {})
    return () => profiles.end()
  }, [token, dispatch, profiles])
}
