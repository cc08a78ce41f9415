import { createEntityAdapter, createSlice } from '@reduxjs/toolkit'

/** A sub-channel as the messaging service knows it. */
interface TopicRecord {
  topicID: string
  [field: string]: unknown
}

const topics = createEntityAdapter({ selectId: ({ topicID }: TopicRecord) => topicID })

export const topicSlice = createSlice({
  name: 'topic',
  initialState: topics.getInitialState(),
  reducers: { updateGroup: topics.updateMany },
})
