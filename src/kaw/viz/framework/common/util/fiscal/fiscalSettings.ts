import deepClone from '../../../../../base/util/deepClone.ts';
import type { PropertyManager } from '../../../property/PropertyManager.ts';
import Constants from '../Constants.ts';

/** Reads how a chart's fiscal years are divided into periods. */

/** The property "timeAxis.fiscal", as the user gives it. */
interface FiscalProperty {
  periodNumbers?: { regular?: number; deviations?: Record<string, number> };
  unitType?: string;
}

/** The normalised settings. */
export interface FiscalObject {
  /** Fiscal year → its number of periods; the key "default" stands for all other years. */
  periodNumbers?: Record<string, unknown>;
  /** Whether values are years or periods of years, the default. */
  unitType?: string;
}

/** The normalised settings, or the chart's properties, from which they are read. */
export type FiscalSettings = FiscalObject | PropertyManager | null | undefined;

const { FISCAL } = Constants;

const fiscalSettings = {
  /** Null when the properties hold no fiscal settings. */
  extractFiscalObj(
    properties: Pick<PropertyManager, 'get'> | null | undefined,
  ): FiscalObject | null {
    const given = properties?.get<FiscalProperty | null | undefined>('timeAxis.fiscal');
    if (!given) {
      return null;
    }

    const { regular, deviations } = given.periodNumbers ?? {};
    const fiscal: FiscalObject =
      regular === undefined
        ? deepClone(given)
        : { periodNumbers: { ...deviations, default: regular } };
    return given.unitType === FISCAL.UNITTYPE_YEAR
      ? { ...fiscal, unitType: given.unitType, periodNumbers: {} }
      : fiscal;
  },

  normalize(settings: FiscalSettings): FiscalObject {
    return (
      (settings && 'get' in settings ? fiscalSettings.extractFiscalObj(settings) : settings) ?? {}
    );
  },

  getUnitType(settings: FiscalSettings): string {
    const { unitType } = fiscalSettings.normalize(settings);
    return unitType === FISCAL.UNITTYPE_YEAR ? unitType : FISCAL.UNITTYPE_YEARPERIOD;
  },

  hasFiscalLevel(properties: Pick<PropertyManager, 'get'> | null | undefined): boolean {
    const levels = [properties?.get<unknown>('timeAxis.levels')].flat();
    return levels.includes(FISCAL.YEAR) || levels.includes(FISCAL.PERIOD);
  },
};

export default fiscalSettings;
