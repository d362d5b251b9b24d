/** The parameters of an insight card's manifest, from which its filters and its data URLs are made. */
import isPlainObject from '../../base/util/isPlainObject.ts';
import parseJSON from '../../base/util/parseJSON.ts';
import { type Range, SelectionVariant } from '../../qo/navigation/SelectionVariant.ts';
import dateTexts from './dateTexts.ts';
import type { PropertyTypes } from './SelectionVariantHelper.ts';
import semanticDates from './semanticDates.ts';

export interface InsightParameter {
  // biome-ignore lint/suspicious/noExplicitAny: a parameter has whatever value its manifest gives
  value?: any;
  type?: string;
}

/** The parameters of a navigation to an intent. */
export interface NavigationParameters {
  ibnParams?: Record<string, unknown>;
  [member: string]: unknown;
}

const MIDNIGHT = /T00:00:00(\.000)?$/;

export class InsightParameters {
  /** The properties that hold semantic dates. */
  readonly semanticNames: string[];
  private readonly parameters: Map<string, InsightParameter>;

  constructor(parameters: Record<string, InsightParameter> = {}) {
    this.parameters = new Map(Object.entries(parameters));
    this.semanticNames = Object.keys(
      parseJSON(this.find('_semanticDateRangeSetting')?.value || '{}'),
    );
  }

  find(name: string): InsightParameter | undefined {
    return this.parameters.get(name);
  }

  /** Throws for one that is missing. */
  get(name: string): InsightParameter {
    const parameter = this.find(name);
    if (!parameter) {
      throw new Error(`The manifest of the insight card lacks the parameter '${name}'.`);
    }
    return parameter;
  }

  getTypes(): PropertyTypes {
    return Object.fromEntries(Array.from(this.parameters, ([name, { type }]) => [name, type]));
  }

  /**
   * The relevant filters and parameters with their dates as of now. Where navigation parameters are
   * given, semantic dates become plain texts and not literals, and the "ibnParams" are brought in line.
   */
  toVariant(navigation?: NavigationParameters): SelectionVariant {
    const variant = new SelectionVariant();

    for (const name of this.get('_relevantODataFilters').value) {
      this.addFilter(name, variant, navigation);
    }
    for (const name of this.get('_relevantODataParameters').value) {
      const value = this.readParameter(name, !!navigation);
      // the variant refuses a date that no type has turned into a text
      variant.addParameter(name, Array.isArray(value) ? (value[0] ?? '') : (value as string));
      if (navigation) {
        navigation.ibnParams = { ...navigation.ibnParams, [name]: value };
      }
    }
    return variant;
  }

  /** Those of a filter with its dates as of now: plain texts for a navigation, else literals. */
  getRanges(name: string, isNavigation: boolean): Range[] {
    const stored = new SelectionVariant(this.get(name).value || undefined).getSelectOption(name);
    return (stored ?? []).map((range) => this.withDates(range, name, isNavigation));
  }

  private addFilter(name: string, variant: SelectionVariant, navigation?: NavigationParameters) {
    const ranges = this.getRanges(name, !!navigation);

    variant.massAddSelectOption(name, ranges);
    if (ranges.length === 1 && ranges[0].Sign === 'I' && ranges[0].Option !== 'EQ') {
      delete navigation?.ibnParams?.[name];
    }
  }

  private withDates(range: Range, name: string, isNavigation: boolean): Range {
    const { type } = this.get(name);
    const isSemantic = this.semanticNames.includes(name);
    const [Low, High = null] = isSemantic
      ? semanticDates.formatSemanticDateTime(range, 'Filter', type, isNavigation)
      : [];

    if (Low) {
      return { ...range, Low, High, Option: High ? 'BT' : range.Option };
    }
    const fixed = isSemantic ? untilEndOfDay(range) : range;
    return !isNavigation && (isSemantic || type === 'datetime')
      ? { ...fixed, Low: toLiteral(fixed.Low), High: fixed.High && toLiteral(fixed.High) }
      : fixed;
  }

  /** That of a semantic date is a list. */
  private readParameter(name: string, isNavigation: boolean): string | string[] | Date {
    const { value: given, type } = this.get(name);
    const inner = isPlainObject(given) ? given.value : given;
    const value = inner instanceof Date ? inner : String(inner ?? '');

    if (type !== 'datetime') {
      return value;
    }
    return this.semanticNames.includes(name)
      ? semanticDates.formatSemanticDateTime(value, 'Parameter', type, isNavigation)
      : toLiteral(value);
  }
}

export default InsightParameters;

/** Cards that were made earlier hold the last day of a period as its first moment. */
function untilEndOfDay(range: Range): Range {
  const { Low, High } = range;
  const isDays = [Low, High].every((text) => text && MIDNIGHT.test(text));
  return isDays ? { ...range, High: High!.replace(MIDNIGHT, 'T23:59:59.999') } : range;
}

/** What is a literal already, or no date at all, stays. */
function toLiteral(value: string | Date): string {
  const text = String(value);
  return (!text.includes('datetime') && dateTexts.toEdmLiteral(value)) || text;
}
