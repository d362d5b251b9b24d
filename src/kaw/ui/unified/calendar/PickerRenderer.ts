/*
 * Draws a picker as an ARIA grid of rows and cells by writing to the render manager. The picker
 * supplies the days and the description of each; nothing is stored here. The grid is opened first,
 * then the days are cut into rows, and each cell is written and closed before its row is.
 */
import type { RendererInterface } from '../../core/rendering/RendererInterface.ts';
import type { DayDate } from '../DayDate.ts';
import getText from '../getText.ts';
import type { Picker } from './Picker.ts';

const PickerRenderer = {
  apiVersion: 2,

  render(rm: RendererInterface, picker: Picker): void {
    const { styleClass, textKey, columns } = picker._describeGrid();
    const days = picker._getItemDays();
    // With 0 columns all days share one row. Without days the step is 0 as well, but the loop then
    // never starts.
    const perRow = columns > 0 ? columns : days.length;

    rm.openStart('div', picker)
      .class(styleClass)
      .accessibilityState(picker, {
        role: 'grid',
        roledescription: getText(textKey),
        multiselectable: picker.getIntervalSelection(),
      });
    rm.openEnd();
    for (let start = 0; start < days.length; start += perRow) {
      rm.openStart('div').attr('role', 'row').openEnd();
      for (const day of days.slice(start, start + perRow)) {
        // Four columns give each cell 25%, so a last row with fewer days keeps the same cell
        // width.
        renderItem(rm, picker, day, `${100 / perRow}%`);
      }
      rm.close('div');
    }
    rm.close('div');
  },
};

export default PickerRenderer;

function renderItem(rm: RendererInterface, picker: Picker, day: DayDate, width: string): void {
  const { text, label, secondaryText, attributes } = picker._describeItem(day);
  const isEnabled = picker._isEnabled(day);
  const isSelected = picker._isSelected(day);
  // A selected day is left out here, so a cell has at most one of the two selection classes, while
  // both kinds count as selected for accessibility.
  const isInside = !isSelected && picker._isInsideSelectionRange(day);

  rm.openStart('div').class('kawUiCalItem').attr('tabindex', '-1').style('width', width);
  rm.class(isEnabled ? '' : 'kawUiCalItemDsbl');
  rm.class(isSelected ? 'kawUiCalItemSel' : '').class(isInside ? 'kawUiCalItemSelBetween' : '');
  for (const [name, value] of Object.entries(attributes)) {
    rm.attr(name, value);
  }
  rm.accessibilityState({
    role: 'gridcell',
    label,
    selected: isSelected || isInside,
    disabled: isEnabled ? null : true,
  });
  rm.openEnd().text(text);
  if (secondaryText) {
    rm.openStart('div').class('kawUiCalItemSecText').openEnd().text(secondaryText).close('div');
  }
  rm.close('div');
}
