import { type ReactNode, useRef, useState } from 'react'
import { Button } from '../../components/Button/Button'
import { useService } from '../../services/service-look-up'
import { getSetting } from '../../services/settings'
import { useAppSelector } from '../../store/app-hooks'
import { openLink } from '../../text/links'
import { Editor, type EditorHandle } from '../editor/Editor'
import { useRobotHint } from '../robots/useRobotHint'
import { checkPasted } from '../uploads/file-checks'
import { UploadPreviewModal } from '../uploads/UploadPreviewModal'
import styles from './ContentEditor.module.css'
import { InputTools, toFileMessage } from './InputTools'
import { Reply } from './Reply'
import { ScreenshotButton } from './ScreenshotButton'
import { type ChatMessage, MessageSender, type Room } from './send-message'
import { SPEAK_STATE_VALUE, SpeakState, timeFormat } from './speak-state'
import { useKeepFocus } from './useKeepFocus'
import { useMentionRequests } from './useMentionRequests'
import { useReply } from './useReply'
import { useResend } from './useResend'
import { reportScreenshot, useScreenshots } from './useScreenshots'
import { useSignatureCommand } from './useSignatureCommand'
import { useSpeakState } from './useSpeakState'
import { useWriteOn } from './useWriteOn'

const PLACEHOLDER = '说点什么吧'
const ROBOT_SPEAK_PLACEHOLDER = '输入 @或/ 唤出机器人'
const HOUR = 3600
const UNTIL_BOUND = 300

/**
 * Where the user writes to the open room, or learns why he can't. What he has begun waits while the
 * bar is closed.
 */
export function ContentEditor(room: Room) {
  const { slowSpeedMode, slowSpeedModePlaceHolder } = useAppSelector((state) => state.editorStore)
  const { speakState, waiting, forgetRefusal } = useSpeakState(room)
  const isEditable = speakState === SpeakState.FREE
  const isWaiting = speakState === SpeakState.SLOW_MODE
  const hasRobotHint = useRobotHint()
  const placeholder = hasRobotHint ? ROBOT_SPEAK_PLACEHOLDER : PLACEHOLDER
  const [hasContent, setHasContent] = useState(false)
  /** Waits for the user's word: what he pasted, or a picture of his screen and how he took it. */
  const [pending, setPending] = useState<{ file: File; method?: number }>()
  const editor = useRef<EditorHandle>(null)
  const sender = useService(MessageSender)
  const sendChatMessage = (message: ChatMessage) => sender.send(message, room)
  const { reply, context, endReply } = useReply(isEditable, editor)
  useMentionRequests(isEditable, editor)
  useResend(isEditable, sendChatMessage)
  useSignatureCommand(isEditable, room, editor)
  useScreenshots(room, (file, method) => {
    if (isEditable) setPending({ file, method })
  })

  useKeepFocus(isEditable, editor, room)
  useWriteOn(editor)

  const bindPhone = async () => {
    if (await login.showBindPhone()) setTimeout(forgetRefusal, UNTIL_BOUND)
  }

  return (
    <div className={styles.bar}>
      {isEditable && reply && <Reply reply={reply} onClose={endReply} />}
      <div className={styles.field} data-closed={!isEditable}>
        <Editor
          ref={editor}
          placeholder={slowSpeedModePlaceHolder || placeholder}
          reply={context}
          setSendBtnVisible={setHasContent}
          handleMetaPaste={({ clipboardData }) => {
            const [file] = clipboardData?.files ?? []
            if (file && !pending && checkPasted(file)) setPending({ file })
          }}
          whenReady={() => sender.whenReady(room)}
          onSend={(value) => {
            endReply()
            sendChatMessage(value)
          }}
        />
        {!isEditable && (
          <Closed>
            {isWaiting
              ? waiting > 0 && `${timeFormat(waiting, slowSpeedMode > HOUR)} 后可发言`
              : SPEAK_STATE_VALUE[speakState]}
            {speakState === SpeakState.NOT_CERTIFIED && (
              <Button onClick={() => openLink(`${getSetting('MAIN_URL')}/member/cp`)}>
                立即认证
              </Button>
            )}
            {speakState === SpeakState.NO_PHONE && <Button onClick={bindPhone}>立即绑定</Button>}
          </Closed>
        )}
        <ScreenshotButton />
        {(isEditable || isWaiting) && (
          <InputTools
            room={room}
            isDisabled={!isEditable}
            onEmoji={(emoji) => editor.current?.insertEmoji(emoji)}
            onSend={sendChatMessage}
            sendButton={
              isEditable &&
              hasContent && (
                <Button
                  data-hint="按Enter键发送, 按Shift+Enter键换行"
                  data-hint-delay={1500}
                  onClick={() => editor.current?.send()}
                >
                  发送
                </Button>
              )
            }
          />
        )}
      </div>
      {isEditable && pending && (
        <UploadPreviewModal
          file={pending.file}
          onSend={(file) => {
            sendChatMessage(toFileMessage(file))
            if (pending.method) reportScreenshot(room, '200500J0100R', pending.method)
          }}
          onClose={() => setPending(undefined)}
        />
      )}
    </div>
  )
}

const Closed = ({ children }: { children: ReactNode }) => (
  <div className={styles.closed} role="status">
    {children}
  </div>
)
