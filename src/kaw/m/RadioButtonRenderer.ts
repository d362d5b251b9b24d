/*
 * Draws one radio button as a focusable element that holds the round mark and, if there is text, a
 * label. State, tab index and ARIA attributes sit on the outer element.
 */
import type { ValueState } from '../ui/core/library.ts';
import type { RendererInterface } from '../ui/core/rendering/RendererInterface.ts';
import type { RadioButton } from './RadioButton.ts';
import writeTooltip from './shared/writeTooltip.ts';

const stateClasses: Record<ValueState, string> = {
  None: '',
  Error: 'kawMRbErr',
  Warning: 'kawMRbWarn',
  Success: 'kawMRbSucc',
  Information: 'kawMRbInfo',
};

const RadioButtonRenderer = {
  apiVersion: 2,

  render(rm: RendererInterface, button: RadioButton): void {
    const isEnabled = button.getEnabled();
    // Both the button's own setting and the flag for its parent must allow editing.
    const isEditable = button.getEditable() && button._isParentEditable;
    const label = button.getText() ? button._getLabel() : null;

    rm.openStart('div', button).class('kawMRb').class(stateClasses[button.getValueState()]);
    rm.class(button.getSelected() ? 'kawMRbSel' : '');
    rm.class(isEnabled ? '' : 'kawMRbDis').class(isEditable ? '' : 'kawMRbRo');
    rm.style('width', button.getUseEntireWidth() ? button.getWidth() : null);
    // A disabled button stays out of the tab order, whatever index the group has given it.
    rm.attr('tabindex', isEnabled ? button._iTabIndex : -1);
    writeTooltip(rm, button);
    // A read-only button is announced as disabled too, though it keeps its tab index. The `||
    // null` turns false into null, so `disabled` is either true or null.
    rm.accessibilityState(button, {
      role: 'radio',
      selected: null,
      readonly: null,
      checked: button.getSelected(),
      disabled: !(isEnabled && isEditable) || null,
      labelledby: label ? { value: label.getId(), append: true } : undefined,
    });
    rm.openEnd();

    rm.openStart('div', button.getId('Button')).class('kawMRbB').openEnd().close('div');
    rm.renderControl(label).close('div');
  },
};

export default RadioButtonRenderer;
