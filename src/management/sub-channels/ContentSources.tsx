/*
 * Shows two rows that sum up the chosen topics and publishers, each opening the picker for its
 * kind. The request goes out over the dialog bus with the present choice and a callback, so this
 * component holds no state: the picked list travels through `onConfirm` to `onChange`, and the
 * parent passes it back in.
 */
import { InteractServices } from '../../services/dialog-bus/interact-services'
import { useService } from '../../services/service-look-up'
import { PostPaseType } from '../pickers/content-source'
import { KeyValueSelect } from './KeyValueSelect'
import type { Source } from './room-settings'
import { formatSourceSummary } from './source-summary'

interface ContentSourcesProps {
  topics: Source[]
  publishers: Source[]
  /**
   * Carries just the list that was picked, so the receiver has to merge it and keep the other.
   */
  onChange: (changed: { topics: Source[] } | { publishers: Source[] }) => void
}

/** Whose posts, and posts on what, a room gathers. */
export function ContentSources({ topics, publishers, onChange }: ContentSourcesProps) {
  const bus = useService(InteractServices)
  // The picker knows candidates, not sources, so the fields are renamed on the way out and back: {
  // id: 5, name: 'a' } becomes { hashUid: 5, nickname: 'a' } and returns as it was.
  const pick = (type: number, kind: string, sources: Source[], take: (picked: Source[]) => void) =>
    bus.emit('SHOW_DIALOG', {
      subType: 'DIALOG_CONTENT_SOURCE',
      params: {
        title: `通过${kind}`,
        placeholder: `搜索${kind}`,
        type,
        value: sources.map(({ id: hashUid, name: nickname }) => ({ hashUid, nickname })),
        onConfirm: (chosen) =>
          take(chosen.map(({ hashUid: id, nickname: name }) => ({ id, name }))),
      },
    })
  return (
    <>
      <KeyValueSelect
        label="通过话题"
        value={formatSourceSummary(topics, '#')}
        onClick={() =>
          pick(PostPaseType.TOPIC, '话题', topics, (picked) => onChange({ topics: picked }))
        }
      />
      <KeyValueSelect
        label="通过发布人"
        value={formatSourceSummary(publishers)}
        onClick={() =>
          pick(PostPaseType.SPEAKER, '发布人', publishers, (picked) =>
            onChange({ publishers: picked }),
          )
        }
      />
    </>
  )
}
