import Log from '../../base/Log.ts';
import type { ListBase } from '../ListBase.ts';
import type { SelectingBinding } from './ListSelection.ts';
import type { SelectableContext } from './SelectedEntries.ts';

/** Gives a row the selection that its context has got, where a model keeps the selection itself. */
async function followContextSelection(list: ListBase, context: SelectableContext): Promise<void> {
  const binding: SelectingBinding | undefined = list._getItemsBinding();
  if (!list._selection.isOn()) {
    return;
  }
  if (context === binding?.getHeaderContext?.()) {
    if (context.isSelected?.()) {
      Log.warning('Selecting the header context does not affect the list selection');
    } else {
      list.removeSelections(true, true);
    }
    return;
  }

  const findRow = () => list._getRows().find((item) => list._getContextOf(item) === context);
  if (!findRow()) {
    if (context.isSelected?.()) {
      Log.warning(
        'Selecting a context that is not related to an existing item does not affect the list selection',
      );
    }
    return;
  }

  // where the row itself has caused the change, it has its new state by then, or has moved on
  await Promise.resolve();
  const row = findRow();
  if (!row) {
    return;
  }
  const isSelected = !!context.isSelected?.();
  list.setSelectedItem(row, isSelected, row.getSelected() !== isSelected);
  if (isSelected && list._selection.isSingle()) {
    list._selection.deselectContexts(context);
  }
}

export default followContextSelection;
