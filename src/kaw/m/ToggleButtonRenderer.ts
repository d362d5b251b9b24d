/*
 * Adds the pressed state to the button rendering, once for assistive technology and once as a
 * style class.
 */
import type { AccessibilityValues } from '../ui/core/rendering/accessibilityState.ts';
import type { RendererInterface } from '../ui/core/rendering/RendererInterface.ts';
import ButtonRenderer from './ButtonRenderer.ts';
import type { ToggleButton } from './ToggleButton.ts';

const ToggleButtonRenderer = {
  ...ButtonRenderer,

  renderAccessibilityAttributes(
    _rm: RendererInterface,
    button: ToggleButton,
    values: AccessibilityValues,
  ): void {
    // Handed back through the passed object instead of being written here; false is set as well as
    // true.
    values.pressed = button.getPressed();
  },

  renderButtonAttributes(rm: RendererInterface, button: ToggleButton): void {
    if (button.getPressed() && !button._isUnstyled()) {
      rm.class('kawMToggleBtnPressed');
    }
  },
};

export default ToggleButtonRenderer;
