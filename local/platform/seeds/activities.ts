import { EnumBizType } from '#common/biz-types'
import { ZVIMElemType } from '#common/engines/im-records'
import { type Community, DAY, HOUR, MINUTE } from './community'
import { admin, lin, xia, ye } from './people'

const ROOM = 7100012

/** A form in each state, a call for a team and a rule by which a reaction gives an identity group. */
export function activities(community: Community): void {
  const { now, state } = community
  const post = (uid: number, ago: number, bizType: number, data: object) => {
    const element = {
      elemType: ZVIMElemType.ZVIM_ELEM_TYPE_CUSTOM,
      msgType: '',
      desc: '',
      data: JSON.stringify({ bizType, data }),
    } as const
    community.write(ROOM, { uid, time: now - ago, elements: [element] })
  }
  const end = Math.floor((now + 2 * DAY) / 1000)
  const forms = [
    { status: 4, endTime: end - 5 * 86_400, title: '上周的场地打几分？', description: '已经收齐' },
    { status: 2, endTime: end, title: '扫码领福利', description: '填手机号即可' },
    { status: 1, endTime: end, title: '下个月玩什么', description: '每人选三个' },
    { status: 3, endTime: end, title: '规则难点征集', description: '下次开局前统一讲一遍' },
  ]
  for (const [index, form] of forms.entries()) {
    const ago = 4 * HOUR - index * 10 * MINUTE
    post(admin, ago, EnumBizType.CollectionForm, { surveyId: 301 + index, ...form })
  }
  post(xia, 2 * HOUR, EnumBizType.DriveBlack, {
    schemeId: 401,
    teamMemberMaxNum: 5,
    teamBattleMapType: 3,
    accountType: 'wx',
    minShowGrade: '永恒钻石',
    maxShowGrade: '最强王者',
    maxWangZheStars: 20,
    teamState: 1,
  })
  const groups = Object.values(state.identityGroups)
  const optionOf = (name: string, reaction: string, identityDesc?: string) => {
    const { id, color } = groups.find((group) => group.name === name) ?? {}
    const identityGroupInfo = { id, color, name }
    return { declareEmoticonText: `[${reaction}]`, identityGroupInfo, identityDesc }
  }
  post(lin, HOUR, EnumBizType.Declare, {
    ruleDesc: '给这条消息表态，就能加入对应的身份组',
    selectText: '可以选择多个',
    optList: [optionOf('带新人', '举手', '愿意给新朋友讲规则'), optionOf('周六常客', '骰子')],
  })
  community.leaveUnread(lin, { [ROOM]: 1 })
  community.leaveUnread(ye, { [ROOM]: 0 })
}
