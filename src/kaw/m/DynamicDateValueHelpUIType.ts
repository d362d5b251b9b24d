import { declareClass } from '../ui/base/declareClass.ts';
import type { Arguments } from '../ui/base/declared.ts';
import { ManagedObject } from '../ui/base/ManagedObject.ts';
import './library.ts';

/** One parameter of a dynamic date option, as the value help asks for it. */
export class DynamicDateValueHelpUIType extends ManagedObject {
  static {
    declareClass(this, 'kaw.m.DynamicDateValueHelpUIType', {
      metadata: {
        library: 'kaw.m',
        properties: {
          /** "int", "date", "datetime", "daterange", "month", "custommonth", "options" or "included". */
          type: { type: 'string' },
          /** Stands above the control. */
          text: { type: 'string' },
          /** Stands below it. */
          additionalText: { type: 'string' },
          /** Of "options" and "included": the units that are offered, as "days" and "daysincluded". */
          options: { type: 'string[]', defaultValue: null },
          included: { type: 'string', defaultValue: null },
        },
      },
    });
  }

  constructor(...args: Arguments<DynamicDateValueHelpUIType>) {
    super(...args);
  }
}
export default DynamicDateValueHelpUIType;
