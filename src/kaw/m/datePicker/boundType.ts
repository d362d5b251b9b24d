/** The type through which the value of a field is bound. A date type's format takes the place of the field's own. */
import type { ManagedObject } from '../../ui/base/ManagedObject.ts';
import { DateFormat } from '../../ui/core/format/DateFormat.ts';
import { NumberFormat } from '../../ui/core/format/NumberFormat.ts';
import type { PropertyBinding } from '../../ui/model/PropertyBinding.ts';
import { SimpleType } from '../../ui/model/SimpleType.ts';

interface TypeWithFormat extends SimpleType {
  oOutputFormat?: object;
  getFormat?(): object;
}

const boundType = {
  of(field: ManagedObject, property = 'value'): TypeWithFormat | undefined {
    const type = field.getBinding<PropertyBinding>(property)?.getType();
    return type instanceof SimpleType ? type : undefined;
  },

  /** The format of the texts that the type gives and takes; none where these are no dates. */
  getFormat(field: ManagedObject): DateFormat | undefined {
    const format = formatOf(field);
    return format instanceof DateFormat ? format : undefined;
  },

  /** Whether the texts are numbers as only people write them, as in "1,234.5", and not also programs. */
  isLocalNumber(field: ManagedObject): boolean {
    const format = formatOf(field);
    return format instanceof NumberFormat && Number.isNaN(Number(format.format(-1234567.5)));
  },

  /** Whether the type can read the text. */
  accepts(field: ManagedObject, text: string): boolean {
    try {
      boundType.of(field)?.parseValue(text, 'string');
      return true;
    } catch {
      return false;
    }
  },
};

export default boundType;

function formatOf(field: ManagedObject): object | undefined {
  const type = boundType.of(field);
  return type?.oOutputFormat ?? type?.getFormat?.();
}
