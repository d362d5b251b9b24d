/** When an element that can't hold the focus any more moves it on. */
const FocusMode = {
  /** At once. */
  SYNC: 'sync',
  /** Before the next rendering. */
  RENDERING_PENDING: 'rendering_pending',
  /** After the current task. */
  DEFAULT: 'default',
} as const;
export default FocusMode;

export type FocusModeValue = (typeof FocusMode)[keyof typeof FocusMode];
