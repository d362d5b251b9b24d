/** Switches that all controls follow: output for screen readers, and animations. */
import config from '../../base/config.ts';
import type { EventWith } from '../../base/Event.ts';
import Eventing from '../../base/Eventing.ts';
import AnimationMode, { type AnimationMode as Mode } from './AnimationMode.ts';

export interface BehaviorChanges {
  animationMode: Mode;
}
type ChangeListener = (event: EventWith<BehaviorChanges>) => void;

const settings = config.getWritableInstance();
/**
 * Listeners get the mode as an event parameter, so they need not read the setting again.
 */
const eventing = new Eventing<{ change: BehaviorChanges }>();

const ControlBehavior = {
  isAccessibilityEnabled(): boolean {
    return settings.get({
      name: 'kawUiAccessibility',
      type: config.Type.Boolean,
      defaultValue: true,
      external: true,
    });
  },

  getAnimationMode(): Mode {
    // No default here, so a switch that was never set stays distinct from one set to false. Only
    // false lowers the default below to minimal; a mode that is set itself wins over both.
    const isAnimated = settings.get({
      name: 'kawUiAnimation',
      type: config.Type.Boolean,
      defaultValue: undefined,
      external: true,
    });
    return settings.get({
      name: 'kawUiAnimationMode',
      type: AnimationMode,
      defaultValue: isAnimated === false ? AnimationMode.minimal : AnimationMode.full,
      external: true,
    });
  },

  /** Setting a mode for the first time is a change, even when it was in force by default. */
  setAnimationMode(mode: Mode): void {
    // Comes before the write, so that a mode for which this throws is neither stored nor
    // announced.
    config._.checkEnum(AnimationMode, mode, 'animationMode');
    // Reads the stored mode without the computed default. With nothing stored, setting "full"
    // compares undefined with "full" and fires; a second call with "full" does not.
    const old = settings.get({
      name: 'kawUiAnimationMode',
      type: AnimationMode,
      defaultValue: undefined,
      external: true,
    });
    // Stored before the event, so a listener that calls getAnimationMode sees the new mode.
    settings.set('kawUiAnimationMode', mode);
    if (old !== mode) {
      eventing.fireEvent('change', { animationMode: mode });
    }
  },

  attachChange(listener: ChangeListener): void {
    eventing.attachEvent('change', listener);
  },

  detachChange(listener: ChangeListener): void {
    eventing.detachEvent('change', listener);
  },
};

export default ControlBehavior;
