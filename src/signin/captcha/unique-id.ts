let count = 0

/** An element id of the captcha's own. */
export const uniqueId = () => `geeTest_${++count}`
