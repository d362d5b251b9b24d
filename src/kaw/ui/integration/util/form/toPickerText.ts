import type { InputBase } from '../../../../m/InputBase.ts';
import Duration from '../Duration.ts';
import unshownValues from './unshownValues.ts';

/** What the time picker of a form shows for a duration. One that it can't show stays its value. */
function toPickerText(picker: InputBase, duration: unknown): string {
  const isEmpty = !duration || duration === Duration.toISO('');
  // after a save, the picker shows this as it is
  const text = isEmpty ? '' : Duration.fromISO(String(duration)).replace(/^\d:/, '0$&');
  if (text || isEmpty) {
    unshownValues.delete(picker);
  } else {
    unshownValues.set(picker, duration);
  }
  return text;
}

export default toPickerText;
