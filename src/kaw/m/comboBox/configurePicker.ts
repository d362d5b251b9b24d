import PageGeometry from '../../ui/dom/PageGeometry.ts';
import type { ComboBox } from '../ComboBox.ts';
import type { Input } from '../Input.ts';
import listItems from '../inputUtils/listItems.ts';
import scrollToItem from '../inputUtils/scrollToItem.ts';
import type { SuggestionsPopover } from '../SuggestionsPopover.ts';
import deviceKind from '../shared/deviceKind.ts';

/** Connects a combo box with the picker that has been made for it. */
function configurePicker(box: ComboBox, popover: SuggestionsPopover): void {
  const picker = popover.getPopover();
  picker.addStyleClass('kawMComboBoxBasePicker kawMComboBoxBasePicker-CTX');
  picker.addEventDelegate({ onAfterRendering: () => fitWidth(box, popover) });
  picker.attachEvent('beforeOpen', () => {
    box.loadItems();
    box.invalidate();
  });
  picker.attachEvent('afterOpen', () => onOpened(box, popover));
  picker.attachEvent('afterClose', () => {
    box._typing.typed = '';
    box._getList()?.invalidate();
    box.invalidate();
  });

  const list = popover.getItemsContainer()!;
  list.addStyleClass('kawMComboBoxBaseList kawMComboBoxList');
  list.attachItemPress((event) => box._choice.press(event.getParameter('listItem')));
  list.addEventDelegate({ onAfterRendering: () => popover.highlightList(box._typing.typed) });

  const input = popover.getInput();
  if (input) {
    connectInput(box, popover, input);
    // what was not confirmed is given up
    picker.attachEvent('afterClose', () => box._revert());
  }
}

export default configurePicker;

function onOpened(box: ComboBox, popover: SuggestionsPopover): void {
  const item = box.getSelectedItem();
  const field = popover.getInput() ?? box;
  const { selectionStart, selectionEnd } = field.getFocusInfo();
  box.closeValueStateMessage();
  scrollToItem(listItems.getListItem(item), popover.getPopover());
  // not while typing, where the next key would replace it all
  const isTyping = !!box._typing.typed;
  if (
    item &&
    !isTyping &&
    !deviceKind.isTablet() &&
    selectionStart === selectionEnd &&
    selectionEnd > 1
  ) {
    field.selectText(0, selectionEnd);
  }
}

/** A picker grows with its rows up to the theme's limit, or up to the width of a wider field. */
function fitWidth(box: ComboBox, popover: SuggestionsPopover): void {
  const picker = popover.getPopover();
  const root = box.getDomRef();
  const width = root && PageGeometry.boxOf(root).width;
  if (!width) {
    return;
  }
  const limit = Number.parseInt(getComputedStyle(root).getPropertyValue('--sPopoverMaxWidth'), 10);
  const isNarrow = width <= limit && !deviceKind.isPhone();
  picker.toggleStyleClass('kawMSuggestionPopoverDefaultWidth', isNarrow);
  picker.toggleStyleClass('kawMSuggestionPopoverInputWidth', !isNarrow);
  picker.getDomRef()?.style.setProperty('max-width', isNarrow ? '' : `${width}px`);
}

/** On phones the user types into the input of the dialog. */
function connectInput(box: ComboBox, popover: SuggestionsPopover, input: Input): void {
  input.attachLiveChange(() => box._typing.onInput(input));
  input.attachSubmit(() => {
    box.updateDomValue(popover.getTyped());
    box.onChange();
    box._selection.noteCommit();
    box.close();
  });
}
