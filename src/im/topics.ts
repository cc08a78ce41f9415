import { createEntityAdapter, createSlice } from '@reduxjs/toolkit'
import type { ImTopic } from './im-records'

const topics = createEntityAdapter({ selectId: ({ topicID }: ImTopic) => topicID })

export const topicSlice = createSlice({
  name: 'topic',
  initialState: topics.getInitialState(),
  /** @offered */
  reducers: { updateGroup: topics.updateMany },
})
