import type { TypeObject } from '../common/utils/chartTypeTables.ts';

/** A chart type as the switch bar offers it. One from outside brings its pictures. */
export interface SwitchType extends Partial<TypeObject> {
  id: string;
  caption: string;
  srcIcon?: string;
  srcWhiteIcon?: string;
}
