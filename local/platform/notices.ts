/** Business types of system notices, which tell clients what to load again. */
export const Notice = {
  identityGroupsChanged: 1102,
  identityGroupDeleted: 1115,
  ownIdentityGroupsChanged: 1201,
} as const
