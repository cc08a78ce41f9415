/*
 * Lets one category be chosen from a searchable list and reports its id and name together, so that
 * the parent can show the name without looking it up. An id of 0 means none and is turned into an
 * empty value for the select.
 */
import { ChannelSelect } from '../../components/ChannelSelect/ChannelSelect'
import { useCategories } from './useCategories'

interface CategorySelectProps {
  modalName: string
  /** 0 where none is chosen. */
  cate2Id: number
  c2name: string
  onChange: (category: { cate2Id: number; c2name: string }) => void
}

/** A category whose live rooms a room lists. */
export function CategorySelect({ modalName, cate2Id, c2name, onChange }: CategorySelectProps) {
  const [categories, search] = useCategories(
    cate2Id > 0 ? { value: cate2Id, text: c2name } : undefined,
  )
  return (
    <ChannelSelect
      modalName={modalName}
      placeholder="选择二级分区，拉取开播直播间（单选）"
      list={categories}
      value={cate2Id || ''}
      showSearch
      onSearch={search}
      allowClear
      onChange={(value) => {
        // A value that matches no listed category gives id 0 and an empty name.
        const chosen = categories.find((category) => category.value === value)
        onChange({ cate2Id: chosen?.value ?? 0, c2name: chosen?.text ?? '' })
      }}
    />
  )
}
