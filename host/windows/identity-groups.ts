/** Identity groups of the signed-in user: a message that mentions one of them mentions the user. */
export class UserIdentityIdList {
  readonly firstChannelIdentityList = new Map<number, string[]>()

  setIdentityList(firstChannelId: number, list: string[]) {
    this.firstChannelIdentityList.set(firstChannelId, list)
  }

  /** The next user must not be notified through the groups of the last one. */
  clear() {
    this.firstChannelIdentityList.clear()
  }

  getIdentityList() {
    return [...this.firstChannelIdentityList.values()].flat()
  }

  isExists(identityId: string | number) {
    return includesId(this.getIdentityList(), identityId)
  }

  /** @offered */
  isExistsInFirstChannel(firstChannelId: string | number, identityId: string | number) {
    return includesId(this.firstChannelIdentityList.get(Number(firstChannelId)), identityId)
  }
}

/** The number and the text of an id are the same id. */
const includesId = (list: string[] = [], identityId: string | number) =>
  list.some((id) => String(id) === String(identityId))

export const userIdentityIdList = new UserIdentityIdList()
