import type { Context } from '../Context.ts';
import _Helper from '../lib/_Helper.ts';
import clientAnnotations from '../lib/clientAnnotations.ts';

/** Which rows of a list are selected. New rows begin as its header says. */
const selection = {
  set(context: Context, isSelected: boolean): void {
    if (!context.oBinding) {
      return;
    }
    const list = context.getList();
    if (!list) {
      throw new Error(`Unsupported context: ${context}`);
    }
    if (isSelected && context.isDeleted()) {
      throw new Error(`Must not select a deleted entity: ${context}`);
    }

    const rows = context.isHeader() ? list._getAllExistingContexts() : [];
    const changedRows = rows.filter((row) => row.doSetSelected(isSelected));
    const hasChanged = context.doSetSelected(isSelected);
    if (hasChanged && context.mChangeListeners) {
      _Helper.fireChange(context.mChangeListeners, '', isSelected);
    }
    if (hasChanged || changedRows.length > 0) {
      list.fireSelectionChanged(context);
    }
  },

  /** Answers whether that is a change. Fields that are bound to the selection follow the data of the row. */
  setOne(context: Context, isSelected: boolean, keepsCache?: boolean): boolean {
    if (context.bSelected === isSelected) {
      return false;
    }
    if (!keepsCache && context.oBinding && !context.isHeader()) {
      context
        .withCache((cache, path) =>
          context.oBinding && !cache.bSharedRequest
            ? cache.setProperty(clientAnnotations.IS_SELECTED, isSelected, path)
            : undefined,
        )
        .caught();
    }
    const { aElements: rows } = (context.isHeader() && context.oBinding?.oCache) || {};
    if (rows) {
      // a tree must not forget hidden rows that differ from the others
      Object.assign(rows, { [clientAnnotations.IS_SELECTED]: isSelected });
    }
    context.bSelected = isSelected;
    context.getList()?.onKeepAliveChanged(context);
    return true;
  },
};
export default selection;
