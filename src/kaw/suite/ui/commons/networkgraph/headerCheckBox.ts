/** The check box in the header of a node or a group. */
import { CheckBox } from '../../../../m/CheckBox.ts';
import type { ElementBase } from './ElementBase.ts';

const INNER = 'kawSuiteUiCommonsNetworkGraphHeaderCheckboxInner';

const headerCheckBox = {
  /** Finds the box in the document. */
  SELECTOR: `.${INNER}`,

  properties: {
    headerCheckBoxState: {
      type: 'kaw.suite.ui.commons.networkgraph.HeaderCheckboxState',
      group: 'Behavior',
      defaultValue: 'Hidden',
    },
  },

  aggregations: {
    _checkBox: { type: 'kaw.m.CheckBox', multiple: false, visibility: 'hidden' as const },
  },

  events: { headerCheckBoxPress: { parameters: { checked: 'boolean' } } },

  /** The box of the element, made on first use. */
  of(element: ElementBase): CheckBox {
    let box = element.getAggregation('_checkBox') as CheckBox | null;
    if (!box) {
      const state = element.getProperty('headerCheckBoxState');
      box = new CheckBox(element.getId('checkbox'), {
        selected: state === 'Checked',
        visible: state !== 'Hidden',
        select: (event) => follow(element, !!event.getParameter('selected')),
      }).addStyleClass(INNER);
      // the graph leads the focus to it, as to all that it holds
      box.addEventDelegate({
        onAfterRendering: () => box?.getDomRef()?.setAttribute('tabindex', '-1'),
      });
      element.setAggregation('_checkBox', box, true);
    }
    return box;
  },

  /** Whether the event is the box's alone: it presses nothing around it. */
  isTarget({ target }: Event): boolean {
    return target instanceof Element && !!target.closest(headerCheckBox.SELECTOR);
  },
};

/** The user has ticked or unticked the box. */
function follow(element: ElementBase, checked: boolean): void {
  element.setProperty('headerCheckBoxState', checked ? 'Checked' : 'Unchecked', true);
  element.fireEvent('headerCheckBoxPress', { checked });
}

export default headerCheckBox;
