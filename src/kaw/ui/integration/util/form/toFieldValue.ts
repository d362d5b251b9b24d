import type { FormFieldValue } from '../../cards/parts.ts';
import type { FieldState } from './formTypes.ts';

/** What makes the field with the id show that value, as if the user had entered it, or emptied the field. */
function toFieldValue(id: string, { selectedKey: key, value = null }: FieldState): FormFieldValue {
  return { id, ...(key && { key }), value };
}

export default toFieldValue;
