import { NumericLocaleInfo } from './NumericLocaleInfo.ts';

/** The symbols with which the format codes of numbers are written. */
export class NumericParseLocaleInfoImpl extends NumericLocaleInfo {}

export default NumericParseLocaleInfoImpl;
