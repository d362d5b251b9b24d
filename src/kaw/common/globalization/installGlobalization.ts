/*
 * Makes the classes and helpers of the library reachable at dotted global names, for code that
 * does not import them as modules. A table lists the members of each namespace; the installer
 * declares each namespace, copies its members onto the record found there, and marks each class
 * with its full name. The table is built once, when the module loads, so repeated calls publish
 * the same objects again. A listed name is overwritten, whereas other names on the same record
 * stay.
 */
import BooleanDisplayLocaleInfo from './defaultFormat/BooleanDisplayLocaleInfo.ts';
import CustomDateFormatLocaleFactory from './defaultFormat/CustomDateFormatLocaleFactory.ts';
import CustomNumericFormatLocaleFactory from './defaultFormat/CustomNumericFormatLocaleFactory.ts';
import DateDisplayLocaleInfoImpl from './defaultFormat/DateDisplayLocaleInfoImpl.ts';
import DateParseLocaleInfoImpl from './defaultFormat/DateParseLocaleInfoImpl.ts';
import DefaultBooleanFormatLocaleFactory from './defaultFormat/DefaultBooleanFormatLocaleFactory.ts';
import DefaultCurrencyFormatLocaleFactory from './defaultFormat/DefaultCurrencyFormatLocaleFactory.ts';
import DefaultDateFormatLocaleFactory from './defaultFormat/DefaultDateFormatLocaleFactory.ts';
import DefaultDateTimeFormatLocaleFactory from './defaultFormat/DefaultDateTimeFormatLocaleFactory.ts';
import DefaultNumericFormatLocaleFactory from './defaultFormat/DefaultNumericFormatLocaleFactory.ts';
import DefaultShortDateFormatLocaleFactory from './defaultFormat/DefaultShortDateFormatLocaleFactory.ts';
import DefaultTimeFormatLocaleFactory from './defaultFormat/DefaultTimeFormatLocaleFactory.ts';
import NumericDisplayLocaleInfoImpl from './defaultFormat/NumericDisplayLocaleInfoImpl.ts';
import NumericParseLocaleInfoImpl from './defaultFormat/NumericParseLocaleInfoImpl.ts';
import GlobalizationBooleanConstant from './GlobalizationBooleanConstant.ts';
import GlobalizationDateConstant from './GlobalizationDateConstant.ts';
import GlobalizationNumericConstant from './GlobalizationNumericConstant.ts';
import GlobalizationNumericUtil from './GlobalizationNumericUtil.ts';
import GlobalizationPreference from './GlobalizationPreference.ts';
import NumericFormatManager from './NumericFormatManager.ts';
import namespaces from './namespaces.ts';
import dateTokens from './numericFormat/dateTokens.ts';
import FDate from './numericFormat/FDate.ts';
import FDateForPVL from './numericFormat/FDateForPVL.ts';
import FDefaultDate from './numericFormat/FDefaultDate.ts';
import FLocalization from './numericFormat/FLocalization.ts';
import FNumber from './numericFormat/FNumber.ts';
import FT from './numericFormat/FT.ts';
import FTBoolean from './numericFormat/FTBoolean.ts';
import Helper from './numericFormat/Helper.ts';
import numberTokens from './numericFormat/numberTokens.ts';
import separatorTokens from './numericFormat/separatorTokens.ts';
import BooleanUtil from './utils/BooleanUtil.ts';
import ColorUtil from './utils/ColorUtil.ts';
import NumberUtil from './utils/NumberUtil.ts';
import StringUtil from './utils/StringUtil.ts';
import UnitAbbreviations from './utils/UnitAbbreviations.ts';

/**
 * The levels of this name are created on globalThis where they are missing. The other namespaces
 * lie below it, so their records are themselves properties of the root record.
 */
const ROOT = 'kaw.common.globalization';

/** Namespace → its members. */
const MEMBERS: Record<string, Record<string, object>> = {
  [ROOT]: {
    GlobalizationBooleanConstant,
    GlobalizationDateConstant,
    GlobalizationNumericConstant,
    GlobalizationNumericUtil,
    GlobalizationPreference,
    NumericFormatManager,
  },
  [`${ROOT}.defaultFormat`]: {
    BooleanDisplayLocaleInfo,
    CustomDateFormatLocaleFactory,
    CustomNumericFormatLocaleFactory,
    DateDisplayLocaleInfoImpl,
    DateParseLocaleInfoImpl,
    DefaultBooleanFormatLocaleFactory,
    DefaultCurrencyFormatLocaleFactory,
    DefaultDateFormatLocaleFactory,
    DefaultDateTimeFormatLocaleFactory,
    DefaultNumericFormatLocaleFactory,
    DefaultShortDateFormatLocaleFactory,
    DefaultTimeFormatLocaleFactory,
    NumericDisplayLocaleInfoImpl,
    NumericParseLocaleInfoImpl,
  },
  [`${ROOT}.numericFormat`]: {
    ...dateTokens,
    ...numberTokens,
    ...separatorTokens,
    Helper,
    FDate,
    FDateForPVL,
    FDefaultDate,
    FLocalization,
    FNumber,
    FT,
    FTBoolean,
    FTUtil: { isBooleanFT: (format: unknown) => format instanceof FTBoolean },
  },
  [`${ROOT}.utils`]: {
    BooleanUtil,
    ColorUtil,
    NumberUtil,
    StringUtil,
    UnitAbbreviations,
    BaseUtils: { isNumber: (value: unknown) => typeof value === 'number' },
  },
};

/**
 * Publishes the library of format codes as `kaw.common.globalization`, beside what is there already.
 * Each chart engine calls it at its start; they share one library, and a second call loses no state.
 */
function installGlobalization(): void {
  // Puts declare, require, extend and VERSION on the root, so that outside code can add namespaces
  // and classes by the same means.
  Object.assign(namespaces.declare(ROOT), namespaces);

  for (const [namespace, members] of Object.entries(MEMBERS)) {
    // The record that declare returns is the live global one and is filled in place. Assigning the
    // root's members therefore leaves nested records such as `utils` untouched, and the order of
    // the namespaces does not matter.
    Object.assign(namespaces.declare(namespace), members);
    for (const [name, member] of Object.entries(members)) {
      // Plain objects such as FTUtil and BaseUtils are passed over, having no prototype to mark.
      // An arrow function must not be listed directly as a member: it would pass this test, but it
      // has no prototype either, and the assignment would throw.
      if (typeof member === 'function') {
        // Instances inherit the mark, so FDate objects read
        // "kaw.common.globalization.numericFormat.FDate". A derived class such as FDefaultDate
        // needs a mark of its own, or it would show that of its base. The last part is the key in
        // the table, not the class's own `name`.
        member.prototype.__className = `${namespace}.${name}`;
      }
    }
  }
}

export default installGlobalization;
