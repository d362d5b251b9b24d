import EnumRegistry from '../../base/EnumRegistry.ts';
import enumOf from '../../base/util/enumOf.ts';

/** How much the user interface moves. */
const AnimationMode = enumOf(
  /** All animations run. */
  'full',
  /** Only those that don't draw attention. */
  'basic',
  /** None; changes show at once, as far as a control allows. */
  'minimal',
  'none',
);

type AnimationMode = keyof typeof AnimationMode;

EnumRegistry.register('kaw.ui.core.AnimationMode', AnimationMode);

export type { AnimationMode };
export default AnimationMode;
