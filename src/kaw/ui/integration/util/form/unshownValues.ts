import type { FormControl } from './formTypes.ts';

/**
 * The values that fields have from their data and can't show, as a duration of two days. They must survive that
 * the form is saved, until the user edits the field.
 */
const unshownValues = new WeakMap<FormControl, unknown>();

export default unshownValues;
