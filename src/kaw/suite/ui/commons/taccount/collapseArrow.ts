/*
 * Makes the arrow button for an owner that can be collapsed, and sets its icon and tooltip from
 * the owner's state. Pressing it only changes the owner; the looks follow when update is called,
 * which is needed again after a change of state or title.
 */
import { Button } from '../../../../m/Button.ts';
import type { Control } from '../../../../ui/core/Control.ts';
import getText from '../util/getText.ts';

interface Collapsible extends Control {
  getTitle(): string;
  getCollapsed(): boolean;
  setCollapsed(isCollapsed: boolean): unknown;
}

/** The button that opens and closes an account, or a group of them. */
const collapseArrow = {
  create(owner: Collapsible): Button {
    const arrow = new Button(owner.getId('arrow'), {
      type: 'Transparent',
      press: () => owner.setCollapsed(!owner.getCollapsed()),
    });
    arrow.addEventDelegate({
      // The attribute is written straight to the element, so it is set again after each rendering.
      // Pressed means open.
      onAfterRendering: () =>
        arrow.getDomRef()?.setAttribute('aria-pressed', String(!owner.getCollapsed())),
    });
    return arrow;
  },

  /** Its looks follow the state of its owner. */
  update(arrow: Button, owner: Collapsible): void {
    const isCollapsed = owner.getCollapsed();
    arrow.setIcon(`kaw-icon://navigation-${isCollapsed ? 'right' : 'down'}-arrow`);
    const action = getText(isCollapsed ? 'TACCOUNT_EXPAND' : 'TACCOUNT_COLLAPSE');
    arrow.setTooltip(`${action} ${owner.getTitle()}`);
  },
};

export default collapseArrow;
