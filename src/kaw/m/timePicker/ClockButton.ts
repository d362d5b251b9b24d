/*
 * Presents a toggle button to screen readers as a spin button, whose number is read from the
 * button's text and whose label is its tooltip. The renderer copies the members of ButtonRenderer
 * and replaces render, so generateAccProps and writeButtonText are reached through `this`. A press
 * only fires an event; whoever listens has to set the pressed state, which the next rendering
 * shows as a class.
 */
import { declareClass } from '../../ui/base/declareClass.ts';
import type { Arguments } from '../../ui/base/declared.ts';
import type { RendererInterface } from '../../ui/core/rendering/RendererInterface.ts';
import ButtonRenderer from '../ButtonRenderer.ts';
import { ToggleButton } from '../ToggleButton.ts';

const ClockButtonRenderer = {
  ...ButtonRenderer,

  render(rm: RendererInterface, button: ClockButton): void {
    const tooltip = button._getTooltip();
    // A text with a leading zero, such as 08, becomes 8, for valuenow as well as for the spoken
    // valuetext.
    const value = Number.parseInt(button.getText(), 10);

    rm.openStart('div', button).class('kawMBtnBase').class('kawMBtn').attr('tabindex', 0);
    // What follows the spread wins over the entries of generateAccProps, so role and pressed have
    // to stay behind it.
    rm.accessibilityState(button, {
      ...this.generateAccProps(button),
      pressed: null,
      role: 'spinbutton',
      valuemin: button.getMin(),
      valuemax: button.getMax(),
      valuenow: value,
      valuetext: `${value} ${tooltip}`,
      label: tooltip,
    });
    if (!button.getEnabled()) {
      rm.attr('disabled', 'disabled').class('kawMBtnDisabled');
    }
    // The minimum applies even if the width that was set is smaller.
    if (button.getWidth()) {
      rm.style('width', button.getWidth()).style('min-width', '2.25rem');
    }
    rm.attr('title', tooltip).openEnd();

    rm.openStart('span', button.getId('inner')).class('kawMBtnInner').class('kawMBtnText');
    rm.class(button._isHoverable() ? 'kawMBtnHoverable' : '');
    rm.class(button.getEnabled() ? 'kawMFocusable' : '');
    rm.class(button.getPressed() ? 'kawMToggleBtnPressed' : '');
    rm.class(`kawMBtn${button.getType()}`).openEnd();
    const direction = button.getTextDirection();
    this.writeButtonText(rm, button, direction, direction === 'Inherit');
    rm.close('span');

    rm.openStart('span', button.getId('tooltip')).class('kawUiInvisibleText').openEnd();
    rm.text(tooltip).close('span').close('div');
  },
};

/** Shows the value of a clock face, and is down while that face is shown. */
export class ClockButton extends ToggleButton {
  static {
    declareClass(this, 'kaw.m.timePicker.ClockButton', {
      metadata: {
        library: 'kaw.m',
        properties: {
          min: { type: 'int', defaultValue: 0 },
          max: { type: 'int', defaultValue: 59 },
        },
      },
      renderer: ClockButtonRenderer,
    });
  }

  constructor(...args: Arguments<ClockButton>) {
    super(...args);
  }

  /** Only another button releases it. */
  override _press(): void {
    // Reports true even if the button is down already, so a second press doesn't read as a
    // release.
    this.firePress({ pressed: true });
  }
}
export default ClockButton;
