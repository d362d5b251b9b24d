import { ActionListItem } from '../../../../m/ActionListItem.ts';
import type { SubActionItem } from './types.ts';

/** The row of an action. Its text may come from data, so it is no setting: those are read for bindings. */
function createActionEntry({ text, press }: SubActionItem): ActionListItem {
  return new ActionListItem({ press: press ?? (() => {}) }).setText(text).setTooltip(text);
}

export default createActionEntry;
