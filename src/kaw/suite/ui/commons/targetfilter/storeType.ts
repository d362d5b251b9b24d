import Log from '../../../../base/Log.ts';
import type { Element } from '../../../../ui/core/Element.ts';
import { SimpleType } from '../../../../ui/model/SimpleType.ts';

/** Takes any type for the values of a column; one that can't format them is reported. */
function storeType<T extends Element>(column: T, type: unknown, suppressInvalidate?: boolean): T {
  if (!(type instanceof SimpleType)) {
    Log.error(`${type} is not instance of kaw.ui.model.SimpleType`, undefined, String(column));
  }
  return column.setProperty('type', type, suppressInvalidate);
}

export default storeType;
