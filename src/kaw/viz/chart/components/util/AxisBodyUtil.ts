import type { FieldMetadata } from '../../../framework/chartmodel/types.ts';
import type Selection from '../../../framework/common/svg/Selection.ts';
import type { Point } from '../contracts.ts';

/** What every axis body needs, whatever its scale. */

export interface AxisBindingField {
  id: string;
  name?: string;
  invisible?: boolean;
  /** The names of the field's values by their ids. */
  values?: Record<string, string>;
}

interface Scrolled {
  _tickGroupNode: Selection | null;
  _labelGroupNode: Selection | null;
}

const AxisBodyUtil = {
  /** Moves a body's ticks and labels; its line stays. */
  setTransform(body: Scrolled, { x, y }: Point): void {
    body._tickGroupNode?.translate(x, y);
    body._labelGroupNode?.translate(x, y);
  },

  getBindingFields(fields: readonly FieldMetadata[] | undefined): AxisBindingField[] | undefined {
    return fields?.map(({ id, name, hidden, values }) => ({
      id,
      name,
      invisible: hidden,
      ...(values && {
        values: Object.fromEntries(values.map((value) => [value.id, value.name ?? value.id])),
      }),
    }));
  },
};

export default AxisBodyUtil;
