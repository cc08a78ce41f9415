import { type CSSProperties, useEffect, useRef } from 'react'
import { mergeDefaultProps } from '../merge-default-props'
import type { Option } from './option'
import { SvgaPlayer } from './svga-player'

interface ZVSvgaPlayerProps {
  /** Of an SVGA file. */
  url: string
  width?: number | string
  height?: number | string
  extClass?: string
  style?: CSSProperties
  svgaConfig?: Partial<Option>
  onClick?: () => void
  onInit?: () => void
  onFinished?: () => void
  onError?: (error: unknown) => void
}

const DEFAULTS = {
  width: '100%',
  height: '100%',
  extClass: '',
} satisfies Partial<ZVSvgaPlayerProps>

/** An animation, which begins as soon as it is loaded. */
export function ZVSvgaPlayer(props: ZVSvgaPlayerProps) {
  const { url, svgaConfig, onInit, onFinished, onError, ...look } = mergeDefaultProps(
    props,
    DEFAULTS,
  )
  const element = useRef<HTMLDivElement>(null)
  useEffect(() => {
    if (!url) return
    const player = new SvgaPlayer(element.current)
    player.play(url, { ...svgaConfig, onInit, onFinished, onError })
    return () => player.stopAnimation(true)
  }, [url, svgaConfig, onInit, onFinished, onError])
  const { width, height, extClass, style, onClick } = look
  return (
    // biome-ignore lint/a11y: what a click does can be reached in other ways where it is used
    <div
      ref={element}
      className={`ZVSvgaPlayer ${extClass}`}
      style={{ width, height, overflow: 'hidden', ...style }}
      onClick={onClick}
    />
  )
}
