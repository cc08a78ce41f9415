import { useEffect, useEffectEvent, useState } from 'react'
import * as v from 'valibot'
import { LatestLoad } from '../services/latest-load'
import { useAppDispatch } from '../store/app-hooks'
import { useRetries } from '../timing/useRetries'
import { userHttp } from '../webapi/http'
import { patience } from '../webapi/patience'
import { UserSliceAction, useLoginStore } from './my-user-info'

const Profile = v.object({
  uid: v.union([v.string(), v.number()]),
  username: v.nullish(v.string(), ''),
  nickname: v.nullish(v.string(), ''),
  avatar: v.nullish(v.object({ middle: v.nullish(v.string(), '') }), {}),
  phone_status: v.nullish(v.union([v.string(), v.number()]), 0),
  mobile_phone: v.nullish(v.string(), ''),
})

/** Nothing where the server refuses. Fails without an answer. */
async function loadProfile(token: string) {
  const url = '/Virovo/member/myinfo'
  const reply = await userHttp.get(url, { params: { token }, options: patience })
  const profile = v.safeParse(Profile, reply.data)
  if (reply.error !== 0 || !profile.success) return undefined
  const { uid, username, nickname, avatar, phone_status, mobile_phone } = profile.output
  return {
    uid,
    uName: username,
    nickname,
    avatar: avatar.middle,
    phoneStatus: Number(phone_status),
    mobilePhone: mobile_phone,
  }
}

/** Loads the user's profile once for every token. */
export function useMyProfile() {
  const dispatch = useAppDispatch()
  const token = useLoginStore('token')
  const [profiles] = useState(() => new LatestLoad())
  const [hasFailed, setFailed] = useState(false)

  async function load() {
    const isWanted = profiles.start()
    try {
      const profile = await loadProfile(token)
      if (!isWanted()) return
      setFailed(false)
      if (profile) dispatch(UserSliceAction.updateUserInfo(profile))
    } catch {
      if (isWanted()) setFailed(true)
    }
  }

  const loadForToken = useEffectEvent(load)
  useEffect(() => {
    if (!token) return
    loadForToken()
    return () => profiles.end()
  }, [token, profiles])
  useRetries(hasFailed && token !== '', load)
}
