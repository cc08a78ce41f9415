import { escape as escapeHtml } from 'es-toolkit'
import type { FastifyReply } from 'fastify'
import { pictureAddress } from '../features/pictures'
import type { Platform } from '../hosts'
import type { Account } from '../state'
import { sendPage } from './page'

/** Lets the person choose who signs in on the computer that showed the code. */
export function sendChoice(reply: FastifyReply, platform: Platform, code: string): FastifyReply {
  const choices = accountsOf(platform).map(
    ({ uid, nickname, avatar }, index) => `
    <label>
      <img src="${pictureAddress(platform.addresses, avatar)}" alt="" />
      ${escapeHtml(nickname)}
      <input type="radio" name="uid" value="${uid}"${index === 0 ? ' checked' : ''} />
    </label>`,
  )
  const content = `
  <p>选择要在电脑上登录的账号</p>
  <form method="post">
    <input type="hidden" name="scan_code" value="${escapeHtml(code)}" />
    ${choices.join('')}
    <button class="main" name="answer" value="confirm">确认登录</button>
    <button name="answer" value="cancel">取消</button>
  </form>`
  return sendPage(reply, '登录Zerva频道', content, 'narrow')
}

/** Those that a person could be signed in with on a phone. */
export function accountsOf({ state }: Platform): Account[] {
  return Object.entries(state.credentials).flatMap(([uid, { ban, isAtRisk }]) => {
    const account = state.accounts[Number(uid)]
    return account && !ban && !isAtRisk ? [account] : []
  })
}

export const sendConfirmed = (reply: FastifyReply) =>
  sendPage(reply, '已确认登录', '<p>可以回到电脑了</p>', 'narrow')

export const sendCancelled = (reply: FastifyReply) =>
  sendPage(reply, '已取消登录', '<p>电脑上没有登录任何账号</p>', 'narrow')

export const sendExpired = (reply: FastifyReply) =>
  sendPage(reply, '二维码已失效', '<p>请在电脑上刷新后重新扫码</p>', 'narrow')
