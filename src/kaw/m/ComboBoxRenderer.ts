/*
 * Renders the combo box on top of the base renderer, adding its own class to each part and telling
 * screen readers whether the list is open and which row is current.
 */
import type { AccessibilityValues } from '../ui/core/rendering/accessibilityState.ts';
import type { RendererInterface } from '../ui/core/rendering/RendererInterface.ts';
import type { ComboBox } from './ComboBox.ts';
import ComboBoxBaseRenderer from './ComboBoxBaseRenderer.ts';
import listItems from './inputUtils/listItems.ts';

const CSS_CLASS = 'kawMComboBox';

const ComboBoxRenderer = {
  ...ComboBoxBaseRenderer,
  CSS_CLASS_COMBOBOX: CSS_CLASS,

  addOuterClasses(rm: RendererInterface, box: ComboBox): void {
    ComboBoxBaseRenderer.addOuterClasses(rm, box);
    rm.class(CSS_CLASS);
  },

  addInnerClasses(rm: RendererInterface): void {
    rm.class(`${CSS_CLASS}Inner`);
  },

  addButtonClasses(rm: RendererInterface): void {
    ComboBoxBaseRenderer.addButtonClasses(rm);
    rm.class(`${CSS_CLASS}Arrow`);
  },

  addPlaceholderClasses(rm: RendererInterface): void {
    rm.class(`${CSS_CLASS}Placeholder`);
  },

  getAccessibilityState(box: ComboBox): AccessibilityValues {
    const expanded = box.isOpen();
    // The row that the popover reports comes first; without one, it is the row made for the
    // selected item.
    const activeId =
      box._getSuggestionsPopover()?.getActiveDescendantId() ??
      listItems.getListItem(box.getSelectedItem())?.getId();
    // The spread has to come first, since the inherited state holds a fixed `expanded: false`.
    // While the list is closed, no active row is named.
    return {
      ...ComboBoxBaseRenderer.getAccessibilityState.call(this, box),
      expanded,
      activedescendant: expanded ? activeId : undefined,
    };
  },
};

export default ComboBoxRenderer;
