import { userHttp } from '../../webapi/http'

const PATH = '/pcgapi/ordnc/voice/reception'
const PATIENCE = 180_000

export interface RoomProps {
  firstChannelId: number
  secondChannelId: number
}

export interface SentGreeting {
  text_content?: string
  images?: { url?: string }[]
  switch?: number
  /** 0 while it is being reviewed, and can't be changed. */
  audit_status?: number
}

const toFields = ({ firstChannelId, secondChannelId }: RoomProps) => ({
  first_channel_id: firstChannelId,
  second_channel_id: secondChannelId,
})

const orNothing = () => undefined

// Nothing means that there was no answer.

export const requestGreeting = (room: RoomProps) =>
  userHttp
    .get<SentGreeting>(`${PATH}/getReceptionShow`, { params: toFields(room) })
    .catch(orNothing)

export const saveGreeting = (room: RoomProps, fields: Record<string, string | number>) =>
  userHttp
    .post(`${PATH}/setReception`, { ...toFields(room), ...fields, frequency: 1 })
    .catch(orNothing)

export const uploadPicture = (room: RoomProps, image: File) =>
  userHttp
    .post<{ url?: string }>(
      `${PATH}/uploadPic`,
      { image, ...toFields(room) },
      { dataType: 'form-multipart', timeout: PATIENCE },
    )
    .catch(orNothing)
