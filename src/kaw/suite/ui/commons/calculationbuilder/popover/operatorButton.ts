/*
 * Makes the button of one operator. Tooltip and spoken label are looked up by the operator's key,
 * not by the text shown, so a custom operator with a listed key gets them too.
 */
import { Button } from '../../../../../m/Button.ts';
import { InvisibleText } from '../../../../../ui/core/InvisibleText.ts';
import getText from '../../util/getText.ts';

/**
 * Completes the ends in both maps: "<=" leads to "CALCULATION_BUILDER_TOOLTIP_LESS_OR_EQUAL".
 */
const PREFIX = 'CALCULATION_BUILDER_';

/** The ends of the keys of their texts. Operators that are words need none. */
const CalculationBuilderOperatorTooltip: ReadonlyMap<string, string> = new Map([
  ['+', 'TOOLTIP_ADD'],
  ['-', 'TOOLTIP_SUBTRACT'],
  ['*', 'TOOLTIP_MULTIPLY'],
  ['/', 'TOOLTIP_DIVIDE'],
  ['(', 'TOOLTIP_OPENING_BRACKET'],
  [')', 'TOOLTIP_CLOSING_BRACKET'],
  [',', 'TOOLTIP_COMMA'],
  ['<', 'TOOLTIP_LESS'],
  ['>', 'TOOLTIP_GREATER'],
  ['<=', 'TOOLTIP_LESS_OR_EQUAL'],
  ['>=', 'TOOLTIP_GREATER_OR_EQUAL'],
  ['=', 'TOOLTIP_EQUAL'],
  ['!=', 'TOOLTIP_NOT_EQUAL'],
]);

/** Signs that a screen reader may pass over. */
const ARIA_LABELS: ReadonlyMap<string, string> = new Map([
  [',', 'COMMA_ARIA_LABEL'],
  ['-', 'MINUS_ARIA_LABEL'],
  ['!=', 'NOT_EQUAL_ARIA_LABEL'],
]);

function operatorButton(key: string, text: string, press: () => void): Button {
  const tooltip = CalculationBuilderOperatorTooltip.get(key);
  const label = ARIA_LABELS.get(key);
  const button = new Button({ press }).setText(text).addStyleClass('kawUiTinyMarginEnd');
  // An operator that is not in the map passes undefined on, so no text is looked up for it.
  button.setTooltip(tooltip && getText(PREFIX + tooltip));
  if (label) {
    // The label refers to a shared invisible text by its id, so no control has to be created or
    // destroyed for each button.
    button.addAriaLabelledBy(InvisibleText.getStaticId('kaw.suite.ui.commons', PREFIX + label));
  }
  return button;
}
export default operatorButton;
