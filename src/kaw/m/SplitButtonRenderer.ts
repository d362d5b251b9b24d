/*
 * Writes the split button as a focusable group: a root div, an inner div with the two buttons, and
 * a hidden span with the tooltip text. The accessible name is put together from the ids of several
 * texts, that span among them.
 */
import { InvisibleText } from '../ui/core/InvisibleText.ts';
import type { RendererInterface } from '../ui/core/rendering/RendererInterface.ts';
import HintRegistry from '../ui/core/shortcut/HintRegistry.ts';
import type { SplitButton } from './SplitButton.ts';

const CSS_CLASS = 'kawMSB';
const TYPES_WITHOUT_CLASS = ['Default', 'Unstyled', 'Back', 'Up'];

const SplitButtonRenderer = {
  apiVersion: 2,
  CSS_CLASS,

  render(rm: RendererInterface, button: SplitButton): void {
    const type = button.getType();
    const tooltip = button.getTitleAttributeValue();
    rm.openStart('div', button)
      .class(CSS_CLASS)
      .class(button.getIcon() ? `${CSS_CLASS}HasIcon` : '');
    rm.class(TYPES_WITHOUT_CLASS.includes(type) ? '' : CSS_CLASS + type);
    this.writeAriaAttributes(rm, button);
    rm.attr('tabindex', button.getEnabled() ? 0 : -1).style('width', button.getWidth());
    // The title gives way where the registry knows this id. The hidden span below is written all
    // the same, since the label refers to it.
    if (tooltip && !HintRegistry.isDOMIDRegistered(button.getId())) {
      rm.attr('title', tooltip);
    }
    rm.openEnd();

    rm.openStart('div')
      .class('kawMSBInner')
      .class(button.getEnabled() ? '' : 'kawMSBInnerDisabled');
    rm.openEnd().renderControl(button._getTextButton()).renderControl(button._getArrowButton());
    rm.close('div');
    if (tooltip) {
      rm.openStart('span', button.getId('tooltip')).class('kawUiInvisibleText').openEnd();
      rm.text(tooltip).close('span');
    }
    rm.close('div');
  },

  writeAriaAttributes(rm: RendererInterface, button: SplitButton): void {
    // The order of the ids is the order in which the texts are read. A missing text leaves an
    // empty entry, which the filter removes. The tooltip's id is listed under the same condition
    // under which render writes its span, so the two must change together.
    const ids = [
      button.getText() && button._getTextButton().getId('content'),
      button.getButtonTypeAriaLabelId(),
      button.getTitleAttributeValue() && button.getId('tooltip'),
      InvisibleText.getStaticId('kaw.m', 'SPLIT_BUTTON_DESCRIPTION'),
      InvisibleText.getStaticId('kaw.m', 'SPLIT_BUTTON_KEYBOARD_HINT'),
    ];
    const labelledby = { value: ids.filter(Boolean).join(' '), append: true };
    rm.accessibilityState(button, { role: 'group', labelledby });
  },
};

export default SplitButtonRenderer;
