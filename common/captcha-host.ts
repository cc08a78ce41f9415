/**
 * The captcha vendor's script runs in a frame on a host of its own, where it finds neither the
 * bridge nor anything that the pages keep.
 */
export const onCaptchaHost = (address: string) =>
  address.replace('//app', '//captcha').replace('//127.0.0.1', '//localhost')
