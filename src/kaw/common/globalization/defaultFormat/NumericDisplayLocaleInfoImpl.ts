import { NumericLocaleInfo } from './NumericLocaleInfo.ts';

/** The symbols with which numbers are shown. */
export class NumericDisplayLocaleInfoImpl extends NumericLocaleInfo {}

export default NumericDisplayLocaleInfoImpl;
