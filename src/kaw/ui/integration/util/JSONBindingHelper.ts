/** Turns a JSON value into one binding, whose value is its JSON text. */
import BindingParser from '../../base/BindingParser.ts';
import type { PropertyBindingInfo } from '../../base/bindingRecords.ts';
import BindingHelper, { type BindingNamespaces } from './BindingHelper.ts';
import mapLeaves from './mapLeaves.ts';

const JSONBindingHelper = {
  /**
   * The bindings inside the value's texts stay live, and what they give can't break out of its text.
   * Without any, the answer is the JSON text, escaped for use as a setting.
   */
  createJsonWithBindingInfos<Value>(
    value: Value,
    namespaces?: BindingNamespaces,
  ): PropertyBindingInfo | string | Value {
    if (!value) {
      return value;
    }

    const bindings: PropertyBindingInfo[] = [];
    const read = mapLeaves(value, (leaf) => {
      const meant = typeof leaf === 'string' ? BindingHelper.read(leaf, namespaces) : leaf;
      if (BindingHelper.isBindingInfo(meant)) {
        bindings.push(meant);
      }
      return meant;
    });
    const write = (...values: unknown[]) =>
      JSON.stringify(read, (_name, member) =>
        BindingHelper.isBindingInfo(member) ? String(values.shift() ?? '') : member,
      );

    return bindings.length > 0
      ? BindingHelper.formattedProperty(bindings, write)
      : BindingParser.complexParser.escape(write());
  },
};

export default JSONBindingHelper;
