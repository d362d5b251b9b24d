/**
 * What the URLs of OData services consist of: sort orders, filters, literals, parameters and the
 * origin of the service. And which rows of a list are to be read.
 */
import Log from '../../../base/Log.ts';
import decimalText from '../../core/format/number/decimalText.ts';
import { Filter, type FilterComparator } from '../Filter.ts';
import type { ModelData } from '../Model.ts';
import { Sorter } from '../Sorter.ts';
import edmLiterals from './edmLiterals.ts';
import filterExpression from './filterExpression.ts';
import readRange from './readRange.ts';
import serviceOrigin from './serviceOrigin.ts';

export type UrlParameters = string | string[] | Record<string, unknown> | null | undefined;

type FilterArguments = Parameters<typeof filterExpression.write>;

const ODataUtils = {
  /** "$orderby=…", or nothing where nothing is sorted. */
  createSortParams(sorters?: readonly Sorter[] | null): string | undefined {
    const items: string[] = [];

    for (const sorter of sorters ?? []) {
      if (sorter instanceof Sorter) {
        items.push(`${sorter.sPath}%20${sorter.bDescending ? 'desc' : 'asc'}`);
      } else {
        Log.error(
          `Trying to use ${sorter} as a Sorter, but it is a ${typeof sorter}`,
          undefined,
          'kaw.ui.model.odata.ODataUtils',
        );
      }
    }
    return items.length ? `$orderby=${items.join(',')}` : undefined;
  },

  /** "$filter=…", or nothing without a filter. */
  createFilterParams(
    filter?: Filter | null,
    ...service: [FilterArguments[1]?, FilterArguments[2]?]
  ): string | undefined {
    return filter ? `$filter=${ODataUtils._createFilterParams(filter, ...service)}` : undefined;
  },

  /** The expression alone, without brackets around it. */
  _createFilterParams(
    filter?: Filter | null,
    ...service: [FilterArguments[1]?, FilterArguments[2]?]
  ): string | undefined {
    return filter
      ? ODataUtils._processSingleFilter(filter, service[0], service[1], true)
      : undefined;
  },

  _processSingleFilter: filterExpression.write,
  _processMultiFilter: filterExpression.writeMany,
  _createFilterSegment: filterExpression.writeOne,

  /** All parts of a combined filter, always in brackets. */
  _resolveMultiFilter(
    filter: Filter,
    ...service: [FilterArguments[1]?, FilterArguments[2]?]
  ): string {
    const parts = filter.aFilters?.map((part) => {
      if (part._bMultiFilter) {
        return ODataUtils._resolveMultiFilter(part, ...service);
      }
      return part.sPath ? ODataUtils._createFilterSegment(part, ...service) : '';
    });
    return parts ? `(${parts.join(filter.bAnd ? '%20and%20' : '%20or%20')})` : '';
  },

  /** The literal of a value in a URL; it is not encoded yet. */
  formatValue(value: unknown, type: string, isCaseSensitive?: boolean): string {
    return ODataUtils._formatValue(value, type, isCaseSensitive);
  },

  _formatValue: edmLiterals.format,

  /** The value of a literal. Numbers with a suffix stay texts, as a number may have too few digits. */
  parseValue: edmLiterals.parse,

  /** Compares values of a type as the model holds them: long numbers are texts, times are records. */
  getComparator(type?: string): FilterComparator {
    switch (type) {
      case 'Edm.Decimal':
      case 'Edm.Int64':
        return compareDecimals;
      case 'Edm.Time':
        return compareTimes;
      default:
        return Filter.defaultComparator;
    }
  },

  /** The parameters as texts of the form "name=value". */
  _createUrlParamsArray(parameters?: UrlParameters): string[] {
    if (Array.isArray(parameters)) {
      return parameters;
    }
    const text =
      typeof parameters === 'string'
        ? parameters
        : ODataUtils._encodeURLParameters(typeof parameters === 'object' ? parameters : undefined);
    return text ? [text] : [];
  },

  _encodeURLParameters(parameters?: Record<string, unknown> | null): string {
    return Object.entries(parameters ?? {})
      .map(([name, value]) => {
        const key = name.startsWith('$') ? name : encodeComponent(name);
        return `${key}=${typeof value === 'string' ? encodeComponent(value) : value}`;
      })
      .join('&');
  },

  setOrigin: serviceOrigin.set,
  setAnnotationOrigin: serviceOrigin.setForAnnotations,

  _getReadRange: readRange.widen,
  _getReadIntervals: readRange.findGaps,
  _mergeIntervals: readRange.merge,
};
export default ODataUtils;

/** Half a surrogate pair has no encoding: a text that was cut within an emoji ends in one. */
function encodeComponent(text: string): string {
  return encodeURIComponent(text.replace(/\p{Surrogate}/gu, '\ufffd'));
}

function compareDecimals(a: unknown, b: unknown): number {
  const [first, second] = [a, b].map((value) => decimalText.toPlain(value));

  return first !== null && second !== null
    ? decimalText.compare(first, second)
    : Filter.defaultComparator(a, b);
}

function compareTimes(a: ModelData, b: ModelData): number {
  return Filter.defaultComparator(a?.ms ?? a, b?.ms ?? b);
}
