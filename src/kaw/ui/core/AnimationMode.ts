import EnumRegistry from '../../base/EnumRegistry.ts';

/** How much the user interface moves. */
const AnimationMode = {
  /** All animations run. */
  full: 'full',
  /** Only those that don't draw attention. */
  basic: 'basic',
  /** None; changes show at once, as far as a control allows. */
  minimal: 'minimal',
  none: 'none',
} as const;

type AnimationMode = keyof typeof AnimationMode;

EnumRegistry.register('kaw.ui.core.AnimationMode', AnimationMode);

export type { AnimationMode };
export default AnimationMode;
