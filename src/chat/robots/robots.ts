import { createSlice, type PayloadAction } from '@reduxjs/toolkit'
import { omit } from 'es-toolkit'
import { mergeState } from '../../store/merge-state'

export interface Robot {
  id?: number | string
  hashUid?: string
  nickname?: string
  avatar?: string
  cmdList?: RobotCommand[]
}

export interface RobotCommand {
  /** Whose command it is, and where it is offered. */
  targetRobot?: Omit<Robot, 'cmdList'>
  secondChannelId?: number
  id?: number | string
  key?: string
  name?: string
  desc?: string
  /** 0 for a command that is written, 1 for one that opens a page. */
  type?: number
}

interface Robots {
  robotPopVisible: boolean
  robotListPopVisible: boolean
  robotList: Robot[]
  currentRobot?: Robot
  cmdList: RobotCommand[]
}

const initialState: Robots = {
  robotPopVisible: false,
  robotListPopVisible: false,
  robotList: [],
  cmdList: [],
}

const commandsOf = (robot: Robot, secondChannelId: number) =>
  (robot.cmdList ?? []).map((command) => ({
    ...command,
    targetRobot: omit(robot, ['cmdList']),
    secondChannelId,
  }))

/** The pop-ups that offer robots and their commands in the chat's input bar. */
export const robotSlice = createSlice({
  name: 'RobotSlice',
  initialState,
  reducers: {
    /** @offered */
    updateRobotList(state, { payload }: PayloadAction<Robot[]>) {
      state.robotList = mergeState(state.robotList, payload, true)
    },
    closeRobotPop(state) {
      state.robotPopVisible = false
      state.robotListPopVisible = false
      state.currentRobot = undefined
      state.robotList = []
    },
    showRobotPop(state, { payload }: PayloadAction<{ robot: Robot; secondChannelId: number }>) {
      const { robot, secondChannelId } = payload
      state.robotPopVisible = true
      state.robotListPopVisible = false
      state.currentRobot = robot
      state.cmdList = commandsOf(robot, secondChannelId)
    },
    showRobotListPop(
      state,
      { payload }: PayloadAction<{ robotList: Robot[]; secondChannelId: number }>,
    ) {
      const { robotList, secondChannelId } = payload
      state.robotPopVisible = false
      state.robotListPopVisible = true
      state.robotList = robotList
      state.cmdList = robotList.flatMap((robot) => commandsOf(robot, secondChannelId))
    },
  },
})
