/**
 * Where the posts of a post sub-channel come from: chosen topics or chosen publishers.
 * @planned
 */
export const PostPaseType = { TOPIC: 1, SPEAKER: 2 } as const
