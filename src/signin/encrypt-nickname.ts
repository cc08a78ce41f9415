import { getSetting } from '../services/settings'

const CIPHER = { name: 'RSA-OAEP', hash: 'SHA-256' }

/** Makes a text that only the passport can read. */
export async function encryptNicknameOrPhone(text: string): Promise<string> {
  const publicKey = Uint8Array.from(atob(getSetting('PASSPORT_PUBLIC_KEY')), toCode)
  const key = await crypto.subtle.importKey('spki', publicKey, CIPHER, false, ['encrypt'])
  const cipher = await crypto.subtle.encrypt(CIPHER, key, new TextEncoder().encode(text))
  return btoa(String.fromCharCode(...new Uint8Array(cipher)))
}

const toCode = (character: string) => character.charCodeAt(0)
