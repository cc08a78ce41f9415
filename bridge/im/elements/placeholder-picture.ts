/** Stands in for a picture that has no address yet. */
export function placeholderPicture(): string {
  return hostChannel.environment.config.UPLOAD_DEFAULT_IMG ?? ''
}
