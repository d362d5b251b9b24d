/*
 * Writes the operating system and the animation mode to the root element, and switches jQuery's
 * own effects along with the mode.
 */
import Device from '../../Device.ts';
import jQuery from '../../dom/jQuery.ts';
import type { AnimationMode } from '../AnimationMode.ts';
import ControlBehavior from '../ControlBehavior.ts';

/** Attributes and classes of the document's root element, by which styles tell where they are. */
const documentMarks = {
  setOperatingSystem(): void {
    const { documentElement: root } = document;
    const { os } = Device;

    root.setAttribute('data-kaw-ui-os', `${os.name}${os.versionStr}`);
    if (os.ios) {
      root.classList.add('kaw-ios');
    } else if (os.android) {
      root.classList.add('kaw-android');
    }
  },

  /** Follows the mode when it changes. */
  followAnimationMode(): void {
    // The listener hears only of later changes, so the present mode is set first.
    setAnimationMode(ControlBehavior.getAnimationMode());
    ControlBehavior.attachChange(({ animationMode }) => {
      // A change that carries no animation mode leaves the marks as they are.
      if (animationMode) {
        setAnimationMode(animationMode);
      }
    });
  },
};

function setAnimationMode(mode: AnimationMode): void {
  const { documentElement: root } = document;
  // For "minimal" the first attribute keeps that word, while the second says "off".
  const isOff = mode === 'minimal' || mode === 'none';

  root.setAttribute('data-kaw-ui-animation-mode', mode);
  root.setAttribute('data-kaw-ui-animation', isOff ? 'off' : 'on');
  // With this set, jQuery animations jump straight to their final state.
  (jQuery as { fx: { off: boolean } }).fx.off = isOff;
}

export default documentMarks;
