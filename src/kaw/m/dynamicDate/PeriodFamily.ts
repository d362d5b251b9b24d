/** The last or the next so many units, as far as a range offers them: one entry of its list, with choices. */
import type { Settings } from '../../ui/base/declared.ts';
import type { DynamicDateRange } from '../DynamicDateRange.ts';
import type { DynamicDateValueHelpUIType } from '../DynamicDateValueHelpUIType.ts';
import getText from '../shared/getText.ts';
import type { Parameter } from './createValueHelp.ts';
import dynamicDateKeys, {
  type DynamicDateValue,
  type Period,
  type PeriodUnit,
} from './dynamicDateKeys.ts';

export class PeriodFamily {
  private readonly range: DynamicDateRange;
  private readonly direction: Period['direction'];
  private readonly offered: Period[];
  /** Each once, the shortest first. */
  private readonly units: PeriodUnit[];

  constructor(range: DynamicDateRange, direction: Period['direction']) {
    const positionOf = (unit: PeriodUnit) => dynamicDateKeys.positionOf(direction + unit);
    this.range = range;
    this.direction = direction;
    this.offered = range
      .getStandardOptions()
      .flatMap((key) => dynamicDateKeys.toPeriod(key) ?? [])
      .filter((period) => period.direction === direction);
    this.units = [...new Set(this.offered.map(({ unit }) => unit))];
    this.units.sort((one, other) => positionOf(one) - positionOf(other));
  }

  /** None where a single option is offered, which has a title of its own. */
  getTitle(): string | undefined {
    const units = this.units.map((unit) => getText(`DYNAMIC_DATE_${unit}`)).join(' / ');
    return this.offered.length > 1
      ? getText(`DYNAMIC_DATE_${this.direction}X_TITLE`, units)
      : undefined;
  }

  hasUnitOf({ operator }: DynamicDateValue): boolean {
    return this.units.some((unit) => unit === dynamicDateKeys.toPeriod(operator)?.unit);
  }

  /** What follows the count in the value help. */
  describeChoices(): Settings<DynamicDateValueHelpUIType>[] {
    const options = this.units.map((unit) => unit.toLowerCase());
    return [
      { type: 'options', text: getText('DDR_LASTNEXTX_TIME_UNIT_LABEL'), options },
      { type: 'included', text: getText('DDR_LASTNEXTX_TIME_PERIODS_LABEL') },
    ];
  }

  /** From the count, the unit, and 1 for "with the current one". That choice counts only where there is one. */
  toValue([count, unit, included]: DynamicDateValue['values']): DynamicDateValue | undefined {
    const twins = this.offered.filter((period) => period.unit === unit);
    const period = twins.find(({ isIncluded }) => isIncluded === !!included) ?? twins[0];
    return period && { operator: dynamicDateKeys.fromPeriod(period), values: [count] };
  }

  /** Hides the choices that are none, and writes the dates of both periods. */
  align([count, unit, included]: Parameter[]): void {
    const values = count.read() ?? [];
    const twins = this.offered.filter((period) => period.unit === unit.read()?.[0]);
    const datesOf = (isIncluded: boolean) =>
      this.range._toDatesString({
        operator: dynamicDateKeys.fromPeriod({ ...twins[0], isIncluded }),
        values,
      });

    unit.show(this.units.length > 1);
    included.show(twins.length > 1);
    if (twins.length > 1) {
      included.explain?.([datesOf(false), datesOf(true)]);
    }
  }
}

export default PeriodFamily;
