/**
 * Where the posts of a post sub-channel come from: chosen topics or chosen publishers.
 * @public
 */
export const PostPaseType = { TOPIC: 1, SPEAKER: 2 } as const
