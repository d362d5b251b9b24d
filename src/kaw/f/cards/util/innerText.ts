import { Text } from '../../../m/Text.ts';
import type { Control } from '../../../ui/core/Control.ts';
import addTooltipIfTruncated from './addTooltipIfTruncated.ts';

/** The text in the hidden aggregation "_name" of a control, made on first use with the id "…-name". */
function innerText(owner: Control, name: string, styleClass: string): Text {
  const existing = owner.getAggregation(`_${name}`);
  if (existing instanceof Text) {
    return existing;
  }
  const text = new Text(owner.getId(name)).addStyleClass(styleClass);
  addTooltipIfTruncated(text);
  owner.setAggregation(`_${name}`, text, true);
  return text;
}

export default innerText;
