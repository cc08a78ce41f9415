const PIN = '<path d="M8.75 3.75h6.5l-.5 6 2.75 2.6v2.15h-11v-2.15l2.75-2.6ZM12 14.5v6"/>'
const CHAT_ROOM =
  '<path d="M12 4c5 0 8.75 3.2 8.75 7.4S17 18.8 12 18.8c-1.1 0-2.2-.15-3.2-.45l-4.4 1.9 1.05-3.9c-1.4-1.3-2.2-3-2.2-4.95C3.25 7.2 7 4 12 4Z"/><path d="M8.25 9.75h7.5M8.25 13.25h4.5"/>'

/** Drawn on a grid of 24, in lines of 1.75 with round ends. */
export const SYMBOLS = {
  add: '<path d="M12 5v14M5 12h14"/>',
  add2: '<rect x="3.75" y="3.75" width="16.5" height="16.5" rx="4"/><path d="M12 8.5v7M8.5 12h7"/>',
  add_picture:
    '<path d="M13 4H6.5a3 3 0 0 0-3 3v10.5a3 3 0 0 0 3 3H17a3 3 0 0 0 3-3V11"/><path d="m4 17.5 4.1-4.1a2 2 0 0 1 2.8 0l6.9 6.9"/><path d="M18.25 2.75v6.5M15 6h6.5"/>',
  all: '<rect x="4" y="4" width="6.5" height="6.5" rx="1.75"/><rect x="13.5" y="4" width="6.5" height="6.5" rx="1.75"/><rect x="4" y="13.5" width="6.5" height="6.5" rx="1.75"/><rect x="13.5" y="13.5" width="6.5" height="6.5" rx="1.75"/>',
  'arrow-down': '<path d="m6 9 6 6 6-6"/>',
  'arrow-right': '<path d="m9 6 6 6-6 6"/>',
  at: '<circle cx="12" cy="12" r="3.75"/><path d="M15.75 8.25v5a2.5 2.5 0 0 0 5 0V12a8.75 8.75 0 1 0-3.5 7"/>',
  auction:
    '<rect x="9.25" y="4.6" width="10" height="5.5" rx="1" transform="rotate(45 14.25 7.35)"/><path d="m12.2 9.4-8 8M13 20.5h7.5"/>',
  audio_channel:
    '<path d="M3.5 15.5V12a8.5 8.5 0 0 1 17 0v3.5"/><rect x="3.5" y="13.5" width="4" height="6.5" rx="1.75"/><rect x="16.5" y="13.5" width="4" height="6.5" rx="1.75"/>',
  back: '<path d="M19.5 12h-15m6-6-6 6 6 6"/>',
  bars: '<path d="M4 6.5h16M4 12h16M4 17.5h16"/>',
  'base-setting':
    '<path d="M10.23 5.33 10.48 3.13h3.04l.25 2.2 1.69.7 1.74-1.38 2.15 2.15-1.38 1.74.7 1.69 2.2.25v3.04l-2.2.25-.7 1.69 1.38 1.74-2.15 2.15-1.74-1.38-1.69.7-.25 2.2h-3.04l-.25-2.2-1.69-.7-1.74 1.38-2.15-2.15 1.38-1.74-.7-1.69-2.2-.25v-3.04l2.2-.25.7-1.69L4.65 6.8 6.8 4.65l1.74 1.38Z"/><circle cx="12" cy="12" r="2.75"/>',
  'block-user':
    '<circle cx="10" cy="7.75" r="3.75"/><path d="M3.25 19.5c.5-3.4 3-5.25 6.75-5.25.9 0 1.75.1 2.5.3"/><circle cx="17.25" cy="17.25" r="3.75"/><path d="m14.7 19.8 5.1-5.1"/>',
  calendar_icon:
    '<rect x="3.5" y="5" width="17" height="15.5" rx="3"/><path d="M3.5 10h17M8 3v4M16 3v4"/>',
  calendar_icon_active:
    '<rect x="3.5" y="5" width="17" height="15.5" rx="3"/><path d="M20.5 10V8a3 3 0 0 0-3-3h-11a3 3 0 0 0-3 3v2Z" fill="currentColor"/><path d="M8 3v2M16 3v2M12 15.25h.01" stroke-width="2.5"/>',
  'channel-info':
    '<rect x="3.75" y="3.75" width="16.5" height="16.5" rx="4"/><path d="M12 11.25v5"/><path d="M12 7.9h.01" stroke-width="2.5"/>',
  chat: '<path d="M12 4c5 0 8.75 3.2 8.75 7.4S17 18.8 12 18.8c-1.1 0-2.2-.15-3.2-.45l-4.4 1.9 1.05-3.9c-1.4-1.3-2.2-3-2.2-4.95C3.25 7.2 7 4 12 4Z"/>',
  'chat-header': CHAT_ROOM,
  chat_channel:
    '<path d="M12 4c5 0 8.75 3.2 8.75 7.4S17 18.8 12 18.8c-1.1 0-2.2-.15-3.2-.45l-4.4 1.9 1.05-3.9c-1.4-1.3-2.2-3-2.2-4.95C3.25 7.2 7 4 12 4Z"/><path d="M8.25 11.5h.01M12 11.5h.01M15.75 11.5h.01" stroke-width="2.5"/>',
  checkbox: '<rect x="3.75" y="3.75" width="16.5" height="16.5" rx="4"/>',
  'checkbox-checked':
    '<rect x="3.75" y="3.75" width="16.5" height="16.5" rx="4" fill="currentColor"/><path d="m8 12.25 2.85 2.85 5.4-5.7" stroke="var(--text-on-fill)" stroke-width="2"/>',
  'checkbox-disabled':
    '<rect x="3.75" y="3.75" width="16.5" height="16.5" rx="4" fill="currentColor" fill-opacity=".25" stroke-opacity=".5"/><path d="m8 12.25 2.85 2.85 5.4-5.7" stroke-width="2"/>',
  'checkbox-disabled0':
    '<rect x="3.75" y="3.75" width="16.5" height="16.5" rx="4" fill="currentColor" fill-opacity=".25" stroke-opacity=".5"/>',
  'child-channel':
    '<rect x="3.5" y="3.5" width="8" height="5" rx="1.5"/><rect x="13" y="10" width="7.5" height="4.5" rx="1.5"/><rect x="13" y="16.5" width="7.5" height="4.5" rx="1.5"/><path d="M6.5 8.5v7.75a2.5 2.5 0 0 0 2.5 2.5h4M6.5 9.75a2.5 2.5 0 0 0 2.5 2.5h4"/>',
  'cir-tip':
    '<circle cx="12" cy="12" r="8.5"/><path d="M9.75 9.9a2.3 2.3 0 1 1 3.3 2.1c-.7.4-1.05.85-1.05 1.5"/><path d="M12 16.1h.01" stroke-width="2.5"/>',
  clock: '<circle cx="12" cy="12" r="8.5"/><path d="M12 7.25V12l3 2"/>',
  close: '<path d="m6 6 12 12M18 6 6 18"/>',
  'close-key-setting':
    '<path d="M8.75 5.5h9a3 3 0 0 1 3 3v7a3 3 0 0 1-3 3h-9L3.25 12ZM11.5 9.5l5 5M16.5 9.5l-5 5"/>',
  computer:
    '<rect x="3.5" y="4.5" width="17" height="11.5" rx="2.5"/><path d="M12 16v4M8.5 20h7"/>',
  'create-fans':
    '<path d="M20.4 10.5a4.75 4.75 0 0 0-7.7-4.5l-.7.7-.7-.7a4.75 4.75 0 0 0-6.7 6.7L12 20"/><path d="M17.5 14v6.5M14.25 17.25h6.5"/>',
  'create-group':
    '<circle cx="9" cy="8.25" r="3.5"/><path d="M2.75 19c.45-3.3 2.7-5 6.25-5c1.6 0 2.95.35 4 1.05M15.25 4.9a3.5 3.5 0 0 1 0 6.7M19 13.5v6M16 16.5h6"/>',
  delete:
    '<path d="M4.5 6.5h15M9 6.5V5a1.5 1.5 0 0 1 1.5-1.5h3A1.5 1.5 0 0 1 15 5v1.5M6.25 6.5l.8 11.7a2.5 2.5 0 0 0 2.5 2.3h4.9a2.5 2.5 0 0 0 2.5-2.3l.8-11.7M10 10.75v5.5M14 10.75v5.5"/>',
  'delete-channel':
    '<path d="M4.5 6.5h15M9 6.5V5a1.5 1.5 0 0 1 1.5-1.5h3A1.5 1.5 0 0 1 15 5v1.5M6.25 6.5l.8 11.7a2.5 2.5 0 0 0 2.5 2.3h4.9a2.5 2.5 0 0 0 2.5-2.3l.8-11.7"/>',
  drag: '<path d="M9 6h.01M15 6h.01M9 12h.01M15 12h.01M9 18h.01M15 18h.01" stroke-width="2.5"/>',
  emoji:
    '<circle cx="12" cy="12" r="8.5"/><path d="M8.25 14a4.4 4.4 0 0 0 7.5 0"/><path d="M9.1 9.75h.01M14.9 9.75h.01" stroke-width="2.5"/>',
  enter: '<path d="m9.5 6.5 5.5 5.5-5.5 5.5"/>',
  fans: '<path d="M12 20 4.6 12.7a4.75 4.75 0 0 1 6.7-6.7l.7.7.7-.7a4.75 4.75 0 0 1 6.7 6.7Z"/>',
  fire: '<path d="M12 3c.6 3.4 5.75 5.6 5.75 11a5.75 5.75 0 0 1-11.5 0c0-2.2 1-3.75 2.25-5 .25 1.6.9 2.5 1.75 3C10 8.75 10.5 5.5 12 3Z"/>',
  'group-user':
    '<circle cx="12" cy="8.5" r="3.25"/><path d="M6.5 18.5c.4-3.1 2.4-4.5 5.5-4.5s5.1 1.4 5.5 4.5M5.75 11.4a2.75 2.75 0 0 1 .35-5.3M2.75 16.75c.2-1.45.85-2.4 1.9-2.9M18.25 11.4a2.75 2.75 0 0 0-.35-5.3M21.25 16.75c-.2-1.45-.85-2.4-1.9-2.9"/>',
  'group-user2':
    '<rect x="3" y="3" width="18" height="18" rx="5" fill="currentColor"/><g stroke="var(--text-on-fill)"><circle cx="12" cy="9.75" r="2.5"/><path d="M7.75 16.75c.4-2.2 1.9-3.25 4.25-3.25s3.85 1.05 4.25 3.25"/></g>',
  gameExchange: '<path d="M4 8.5h14.5m-4-4 4 4-4 4M20 15.5H5.5m4-4-4 4 4 4"/>',
  gt: '<path d="m10 7.5 4.5 4.5-4.5 4.5"/>',
  'hang-up':
    '<path d="M4.1 14.9c-1-.95-1.1-2.4-.1-3.3 4.5-3.9 11.5-3.9 16 0 1 .9.9 2.35-.1 3.3l-1 .95c-.5.5-1.3.55-1.9.15l-1.8-1.2c-.55-.4-.8-1.05-.65-1.7l.2-.85a9.3 9.3 0 0 0-5.5 0l.2.85c.15.65-.1 1.3-.65 1.7L7 16c-.6.4-1.4.35-1.9-.15Z"/>',
  hint: '<path d="M6 10a6 6 0 0 1 12 0c0 4.5 1.75 6.25 1.75 6.25H4.25S6 14.5 6 10ZM10 19.5a2.2 2.2 0 0 0 4 0"/>',
  'hint-close':
    '<path d="M7.2 6.4A6 6 0 0 0 6 10c0 4.5-1.75 6.25-1.75 6.25h12.5M9.6 4.5A6 6 0 0 1 18 10c0 2.2.4 3.75.85 4.8M10 19.5a2.2 2.2 0 0 0 4 0M4 3.5l16.5 17"/>',
  icon_top_close: '<path d="m6.5 6.5 11 11M17.5 6.5l-11 11"/>',
  icon_top_delete:
    '<circle cx="12" cy="12" r="8.5"/><path d="m9.25 9.25 5.5 5.5M14.75 9.25l-5.5 5.5"/>',
  icon_top_focus:
    '<circle cx="12" cy="12" r="6"/><path d="M12 3v3M12 18v3M3 12h3M18 12h3"/><path d="M12 12h.01" stroke-width="2.5"/>',
  icon_top_new: PIN,
  icon_top_new2: '<path d="M4 4.5v4.25h4.25M4.3 8.75A8.5 8.5 0 1 1 3.5 12M12 7.5V12l3 1.9"/>',
  'image-close': '<path d="m6 6 12 12M18 6 6 18"/>',
  'image-download':
    '<path d="M12 4v11m-4.5-4.5L12 15l4.5-4.5M4.5 17v1.5a2 2 0 0 0 2 2h11a2 2 0 0 0 2-2V17"/>',
  'image-rotate-left': '<path d="M4 4.5v4.25h4.25M4.3 8.75A8.5 8.5 0 1 1 3.5 12"/>',
  'image-rotate-right': '<path d="M20 4.5v4.25h-4.25M19.7 8.75A8.5 8.5 0 1 0 20.5 12"/>',
  'img-upload':
    '<path d="M13 4H6.5a3 3 0 0 0-3 3v10.5a3 3 0 0 0 3 3H17a3 3 0 0 0 3-3V11"/><path d="m4 17.5 4.1-4.1a2 2 0 0 1 2.8 0l6.9 6.9"/><path d="M18.25 9.25v-6.5m-2.75 2.75 2.75-2.75L21 5.5"/>',
  'input-add': '<circle cx="12" cy="12" r="8.5"/><path d="M12 8.25v7.5M8.25 12h7.5"/>',
  join_setting:
    '<path d="M13.5 3.75h3.75a3 3 0 0 1 3 3v10.5a3 3 0 0 1-3 3H13.5M3.5 12h10.75m-4-4 4 4-4 4"/>',
  instant_play:
    '<path d="M8 7h8a5.5 5.5 0 0 1 5.4 6.5l-.5 2.8a2.4 2.4 0 0 1-4.2 1.1L15 15.5H9l-1.7 1.9a2.4 2.4 0 0 1-4.2-1.1l-.5-2.8A5.5 5.5 0 0 1 8 7Z"/><path d="M8.5 9.75v3M7 11.25h3"/><path d="M15.25 12.25h.01M17 10.25h.01" stroke-width="2.5"/>',
  loading: '<path d="M12 3.5a8.5 8.5 0 1 1-8.5 8.5"/>',
  local:
    '<circle cx="12" cy="12" r="8.5"/><path d="M8.25 14a4.4 4.4 0 0 0 7.5 0"/><path d="M9.1 9.75h.01M14.9 9.75h.01" stroke-width="2.5"/>',
  lock: '<rect x="4.5" y="10.5" width="15" height="10" rx="3"/><path d="M8 10.5V7.5a4 4 0 0 1 8 0v3M12 14.5v2"/>',
  lottery:
    '<circle cx="12" cy="13" r="7.75"/><path d="M12 5.25v15.5M4.25 13h15.5M6.5 7.5l11 11M17.5 7.5l-11 11"/><path d="M10.25 2.75h3.5L12 5.25Z"/>',
  lt: '<path d="m14 7.5-4.5 4.5 4.5 4.5"/>',
  message_down: '<path d="M12 4.5v15m-6-6 6 6 6-6"/>',
  message_up: '<path d="M12 19.5v-15m-6 6 6-6 6 6"/>',
  mic: '<rect x="8.75" y="3" width="6.5" height="11" rx="3.25"/><path d="M5.25 11.25a6.75 6.75 0 0 0 13.5 0M12 18v3"/>',
  'mic-forbidden':
    '<rect x="7.75" y="3" width="6" height="10.5" rx="3"/><path d="M4.75 10.75A6 6 0 0 0 10.75 17M10.75 17v3.5"/><circle cx="17.25" cy="16.75" r="3.75"/><path d="m14.7 19.3 5.1-5.1"/>',
  'mic-mute':
    '<path d="M15.25 9.5V6.25a3.25 3.25 0 0 0-6.3-1.1M8.75 8.75v2a3.25 3.25 0 0 0 4.6 2.95M5.25 11.25a6.75 6.75 0 0 0 11 5.25M18.75 11.25a6.7 6.7 0 0 1-.6 2.8M12 18v3M4 4l16 16"/>',
  minus: '<path d="M5 12h14"/>',
  'modify-channel':
    '<path d="M4 20l.9-4.1L15.7 5.1a2.25 2.25 0 0 1 3.2 3.2L8.1 19.1ZM13.75 7.05l3.2 3.2"/>',
  more: '<path d="M5.5 12h.01M12 12h.01M18.5 12h.01" stroke-width="2.5"/>',
  mp: '<rect x="3" y="5" width="18" height="14" rx="3"/><circle cx="8.75" cy="10.25" r="1.75"/><path d="M5.9 15.75c.25-1.5 1.25-2.25 2.85-2.25s2.6.75 2.85 2.25M14.75 10h3.25M14.75 14h3.25"/>',
  'normal-create':
    '<circle cx="10" cy="7.75" r="3.75"/><path d="M3.25 19.5c.5-3.4 3-5.25 6.75-5.25.9 0 1.75.1 2.5.3"/><path d="M17.25 13.5V21M13.5 17.25H21"/>',
  'password-invisible':
    '<path d="M3.5 9.5c2 2.8 5 4.5 8.5 4.5s6.5-1.7 8.5-4.5M12 14v3.5M6.8 12.7 5 15.7M17.2 12.7l1.8 3"/>',
  'password-visible':
    '<path d="M2.5 12C4.5 8.3 8 6 12 6s7.5 2.3 9.5 6c-2 3.7-5.5 6-9.5 6s-7.5-2.3-9.5-6Z"/><circle cx="12" cy="12" r="3"/>',
  radio: '<circle cx="12" cy="12" r="8.5"/>',
  'radio-checked':
    '<circle cx="12" cy="12" r="8.5"/><circle cx="12" cy="12" r="4" fill="currentColor"/>',
  remove: '<circle cx="12" cy="12" r="8.5"/><path d="M8.25 12h7.5"/>',
  screenshot:
    '<circle cx="6.5" cy="6.5" r="2.75"/><circle cx="6.5" cy="17.5" r="2.75"/><path d="M20 4.5 8.75 15.75M14.25 14 20 19.5M8.75 8.25l3 3"/>',
  search: '<circle cx="10.75" cy="10.75" r="6.75"/><path d="m15.75 15.75 4.75 4.75"/>',
  select:
    '<path d="m3.75 7.25 1.75 1.75 3.25-3.5M3.75 16.25l1.75 1.75 3.25-3.5M12.5 7.5H20M12.5 16.5H20"/>',
  server:
    '<rect x="4" y="4.5" width="16" height="6" rx="2"/><rect x="4" y="13.5" width="16" height="6" rx="2"/><path d="M7.75 7.5h.01M7.75 16.5h.01" stroke-width="2.5"/>',
  sound:
    '<path d="M4.25 9.25H7.5L12 5.25v13.5l-4.5-4H4.25a1 1 0 0 1-1-1v-3.5a1 1 0 0 1 1-1ZM15.5 9a4.25 4.25 0 0 1 0 6M18 6.25a8.13 8.13 0 0 1 0 11.5"/>',
  'sound-mute':
    '<path d="M4.25 9.25H7.5L12 5.25v13.5l-4.5-4H4.25a1 1 0 0 1-1-1v-3.5a1 1 0 0 1 1-1ZM15.75 9.5l5 5M20.75 9.5l-5 5"/>',
  star: '<path d="M12 3.6 14.53 9.12 20.56 9.82 16.09 13.93 17.29 19.88 12 16.9 6.71 19.88 7.91 13.93 3.44 9.82 9.47 9.12Z"/>',
  'sub-channel-item-1': CHAT_ROOM,
  'sub-channel-item-3': '<path d="M4 10.5v3M8 7v10M12 4v16M16 7.5v9M20 10.5v3"/>',
  'sub-channel-item-5':
    '<rect x="3" y="4.25" width="18" height="12.75" rx="3"/><path d="M8.5 20.25h7"/><path d="M10.5 8.25v4.75l3.9-2.38Z" fill="currentColor"/>',
  'subchannel-post':
    '<rect x="4.5" y="3.5" width="15" height="17" rx="3"/><path d="M8.5 8.5h7M8.5 12.25h7M8.5 16H12"/>',
  temp_selected:
    '<circle cx="12" cy="12" r="9" fill="currentColor"/><path d="m8 12.25 2.85 2.85 5.4-5.7" stroke="var(--text-on-fill)" stroke-width="2"/>',
  temp_unselected: '<circle cx="12" cy="12" r="8.5"/>',
  survey:
    '<rect x="4.5" y="4.5" width="15" height="16" rx="3"/><path d="M9 3v3M15 3v3M8.5 11h7M8.5 15.5h4.5"/>',
  tips: '<circle cx="12" cy="12" r="8.5"/><path d="M12 11.25V16"/><path d="M12 8h.01" stroke-width="2.5"/>',
  'toast-close': '<path d="m7 7 10 10M17 7 7 17"/>',
  'toast-hint':
    '<circle cx="12" cy="12" r="8.5"/><path d="M12 7.75v4.75"/><path d="M12 16h.01" stroke-width="2.5"/>',
  'todo-icon':
    '<path d="M8.75 5H7.5a3 3 0 0 0-3 3v9.5a3 3 0 0 0 3 3h9a3 3 0 0 0 3-3V8a3 3 0 0 0-3-3h-1.25"/><rect x="8.75" y="3" width="6.5" height="4" rx="1.5"/><path d="m8.75 13.5 2.25 2.25 4.25-4.5"/>',
  top: PIN,
  'up-arrow': '<path d="M12 19.5v-15m-6 6 6-6 6 6"/>',
  uploadpc:
    '<rect x="3" y="4" width="18" height="12.5" rx="3"/><path d="M12 13V7.75M9.5 10 12 7.5l2.5 2.5M8 20.25h8"/>',
  user: '<circle cx="12" cy="8" r="4"/><path d="M4.5 20c.6-3.8 3.3-5.75 7.5-5.75s6.9 1.95 7.5 5.75"/>',
  'user-manage':
    '<circle cx="10" cy="7.75" r="3.75"/><path d="M3.25 19.5c.5-3.4 3-5.25 6.75-5.25.9 0 1.75.1 2.5.3"/><path d="m17.25 12.75 3.5 1.25v2.5c0 2-1.3 3.4-3.5 4.25-2.2-.85-3.5-2.25-3.5-4.25V14Z"/>',
  user2:
    '<circle cx="9" cy="8.25" r="3.5"/><path d="M2.75 19c.45-3.3 2.7-5 6.25-5s5.8 1.7 6.25 5M15.25 4.9a3.5 3.5 0 0 1 0 6.7M17.6 14.4c2.05.65 3.3 2.2 3.65 4.6"/>',
  validate_user_btn:
    '<circle cx="10" cy="7.75" r="3.75"/><path d="M3.25 19.5c.5-3.4 3-5.25 6.75-5.25.9 0 1.75.1 2.5.3"/><path d="m14 17.75 2.25 2.25 4.5-4.75"/>',
  'video-play':
    '<circle cx="12" cy="12" r="8.5"/><path d="M10.25 8.9v6.2l4.9-3.1Z" fill="currentColor"/>',
  'view-channel':
    '<path d="M2.5 12C4.5 8.3 8 6 12 6s7.5 2.3 9.5 6c-2 3.7-5.5 6-9.5 6s-7.5-2.3-9.5-6Z"/><circle cx="12" cy="12" r="3"/>',
  'voice-enter-tip':
    '<path d="M3.5 15.5V12a8.5 8.5 0 0 1 17 0v3.5"/><rect x="3.5" y="13.5" width="4" height="6.5" rx="1.75"/><rect x="16.5" y="13.5" width="4" height="6.5" rx="1.75"/><path d="M12 9.5v7m-2.25-2.25L12 16.5l2.25-2.25"/>',
  'window-top': '<path d="M4.5 4h15M12 20.5V8.25m-5.5 5.5L12 8.25l5.5 5.5"/>',
  'yellow-arrow-down':
    '<path d="M7.5 10h9L12 15Z" fill="currentColor" color="var(--text-warning)"/>',
  'yellow-arrow-up': '<path d="M7.5 14h9L12 9Z" fill="currentColor" color="var(--text-warning)"/>',
  zf: '<path d="M9.75 6 4.25 11.5l5.5 5.5M4.25 11.5h10a5.5 5.5 0 0 1 5.5 5.5v1.5"/>',
} as const
