import Log from '../../../base/Log.ts';
import type { BindingPart, PropertyBindingInfo } from '../../../ui/base/bindingRecords.ts';
import type { ManagedObject } from '../../../ui/base/ManagedObject.ts';
import type { Context } from '../../../ui/model/Context.ts';
import { FormatException } from '../../../ui/model/FormatException.ts';
import { SimpleType } from '../../../ui/model/SimpleType.ts';

export type RowReader = (row: Context) => unknown;
type Wanted = 'string' | 'any' | 'time';

/**
 * Reads a property of a column's definition for any row, without a binding for each. A formatter gets
 * the values of the parts, as in every binding, and then the row. Without one, types give what is asked
 * for: a text in the user's language, with "any" the value itself, or with "time" what a time axis reads.
 */
function rowReader(
  definition: ManagedObject,
  property: string,
  wanted: Wanted = 'string',
): RowReader {
  const info: PropertyBindingInfo | undefined = definition.getBindingInfo(property);
  if (!info?.parts) {
    return () => definition.getProperty(property);
  }

  const { parts, formatter } = info;
  if (parts.length > 1 && !formatter) {
    const name = definition.getMetadata().getName().split('.').at(-1);
    throw new Error(`${name} doesn't support calculated bindings yet`);
  }
  const type = parts.length === 1 ? info.type : undefined;
  const isFormatted = [info, ...parts].some((one) => one.formatter);
  const typedAs = isFormatted ? 'string' : wanted;
  const readers = parts.map((part) => partReader(definition, { type, ...part }, typedAs));

  return formatter
    ? (row) => formatter.call(definition, ...readers.map((read) => read(row)), row)
    : readers[0];
}

export default rowReader;

/** A part may name another model than that of the rows, such as the texts or the parameters. */
function partReader(definition: ManagedObject, part: BindingPart, typedAs: Wanted): RowReader {
  const { path, type, formatter } = part;
  const model = definition.getModel(part.model);
  const context = definition.getBindingContext(part.model);

  return (row) => {
    const isOfRow = !part.model || model === row.getModel();
    let value = part.value;

    if (value === undefined && path !== undefined) {
      value = isOfRow ? row.getProperty(path) : model?.getProperty(path, context);
    }
    value = type instanceof SimpleType ? formatted(value, type, typedAs) : value;
    return formatter ? formatter.call(definition, value) : value;
  };
}

/** As in other bindings, what does not fit its type costs that value alone, not the whole chart. */
function formatted(value: unknown, type: SimpleType, typedAs: Wanted): unknown {
  // what services send is a time already, and stays what a page can ask them for
  const timeAs = type.isA('kaw.ui.model.type.Date') ? 'object' : 'any';
  try {
    return type.formatValue(value, typedAs === 'time' ? timeAs : typedAs);
  } catch (error) {
    if (!(error instanceof FormatException)) {
      throw error;
    }
    Log.error('A row of a chart has no value', error, 'kaw.viz.zt5.data.FlattenedDataset');
    return null;
  }
}
