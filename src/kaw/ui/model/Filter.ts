/**
 * One criterion, or a tree of criteria, that the entries of a list must fulfil. Made from a record,
 * from (path, operator, value, second value), or from (list of filters, and).
 */
import Log from '../../base/Log.ts';
import { BaseObject } from '../base/BaseObject.ts';
import { declareClass } from '../base/declareClass.ts';
import compareValues from './compareValues.ts';
import FilterOperator from './FilterOperator.ts';
import type { ModelData } from './Model.ts';
import toFilterTree, { type FilterNode } from './toFilterTree.ts';

export type FilterTest = (value: ModelData) => boolean;
export type FilterComparator = (a: ModelData, b: ModelData) => number;

export interface FilterSettings {
  path?: string;
  operator?: FilterOperator;
  value1?: unknown;
  value2?: unknown;
  /** Name of an entry in the condition of "Any" and "All". */
  variable?: string;
  condition?: Filter;
  filters?: Filter[];
  aFilters?: Filter[];
  /** Whether all filters must be fulfilled, instead of any. */
  and?: boolean;
  bAnd?: boolean;
  /** Takes the place of operator and values. */
  test?: FilterTest;
  comparator?: FilterComparator;
  /** Absent: as the evaluating model does by default. */
  caseSensitive?: boolean;
}

export class Filter extends BaseObject {
  static {
    declareClass(this, 'kaw.ui.model.Filter');
  }

  /** Matches nothing. It stands alone: no other filter may join it. */
  static NONE = new Filter({ path: '/', test: () => false });

  declare sPath: string | undefined;
  declare sOperator: FilterOperator | undefined;
  declare oValue1: unknown;
  declare oValue2: unknown;
  declare sVariable: string | undefined;
  declare oCondition: Filter | undefined;
  declare aFilters: Filter[] | undefined;
  declare bAnd: boolean | undefined;
  declare fnTest: FilterTest | undefined;
  declare fnCompare: FilterComparator | undefined;
  declare bCaseSensitive: boolean | undefined;
  /** False for a single criterion, undefined for "Any" and "All". */
  declare _bMultiFilter: boolean | undefined;
  /** Digits of the values' seconds that dates cannot hold. */
  declare sFractionalSeconds1: string | undefined;
  declare sFractionalSeconds2: string | undefined;

  constructor(settings: FilterSettings);
  constructor(filters: Filter[], and?: boolean);
  constructor(path: string, operator: FilterOperator, value1?: unknown, value2?: unknown);
  constructor(path: string, test: FilterTest);
  constructor(
    subject: FilterSettings | Filter[] | string,
    criterion?: boolean | FilterTest | FilterOperator,
    value1?: unknown,
    value2?: unknown,
  ) {
    super();
    const settings =
      subject !== null && typeof subject === 'object' && !Array.isArray(subject)
        ? subject
        : fromArguments(subject, criterion, value1, value2);

    this.sPath = settings.path;
    this.sOperator = settings.operator;
    this.oValue1 = settings.value1;
    this.oValue2 = settings.value2;
    this.sVariable = settings.variable;
    this.oCondition = settings.condition;
    this.aFilters = settings.filters || settings.aFilters;
    this.bAnd = settings.and || settings.bAnd;
    this.fnTest = settings.test;
    this.fnCompare = settings.comparator;
    this.bCaseSensitive = settings.caseSensitive;
    this.sFractionalSeconds1 = undefined;
    this.sFractionalSeconds2 = undefined;

    if (this.aFilters?.includes(Filter.NONE)) {
      throw new Error('Filter.NONE not allowed in multiple filter');
    }
    if (this.oCondition && this.oCondition === Filter.NONE) {
      throw new Error('Filter.NONE not allowed as condition');
    }
    this._bMultiFilter = this._determineKind();
  }

  /** Raises an error when `NONE` is one of several filters. */
  static checkFilterNone(filters?: Filter | Filter[] | null): void {
    if (Array.isArray(filters) && filters.length > 1 && filters.includes(Filter.NONE)) {
      throw new Error('Filter.NONE cannot be used together with other filters');
    }
  }

  /**
   * Compares texts as the current language sorts them and other values by size. Not a number when
   * the values cannot be compared.
   */
  static defaultComparator(a: unknown, b: unknown): number {
    return compareValues(a, b);
  }

  _determineKind(): boolean | undefined {
    const { sOperator: operator, aFilters: filters } = this;

    if (operator === FilterOperator.Any || operator === FilterOperator.All) {
      if (operator === FilterOperator.All || (this.sVariable && this.oCondition)) {
        this._checkLambdaArgumentTypes();
      } else if (this.sVariable || this.oCondition) {
        throw new Error(
          "When using the filter operator 'Any', a lambda variable and a condition have to be given or neither.",
        );
      }
      return undefined;
    }

    if (Array.isArray(filters) && !this.sPath && !operator && !this.oValue1 && !this.oValue2) {
      if (!filters.every((filter) => filter instanceof Filter)) {
        Log.error(
          'Filter in aggregation of multi filter has to be instance of kaw.ui.model.Filter',
        );
      }
      return true;
    }

    const hasCriterion = (operator && this.oValue1 !== undefined) || this.fnTest;
    if (filters || this.sPath === undefined || !hasCriterion) {
      Log.error('Wrong parameters defined for filter.');
      return undefined;
    }
    return false;
  }

  _checkLambdaArgumentTypes(): void {
    if (!this.sVariable || typeof this.sVariable !== 'string') {
      throw new Error(
        "When using the filter operators 'Any' or 'All', a string has to be given as argument 'variable'.",
      );
    }
    if (!(this.oCondition instanceof Filter)) {
      throw new Error(
        "When using the filter operators 'Any' or 'All', a valid instance of kaw.ui.model.Filter has to be given as argument 'condition'.",
      );
    }
  }

  getPath(): string | undefined {
    return this.sPath;
  }

  getOperator(): FilterOperator | undefined {
    return this.sOperator;
  }

  getValue1(): unknown {
    return this.oValue1;
  }

  getValue2(): unknown {
    return this.oValue2;
  }

  getVariable(): string | undefined {
    return this.sVariable;
  }

  getCondition(): Filter | undefined {
    return this.oCondition;
  }

  getTest(): FilterTest | undefined {
    return this.fnTest;
  }

  getComparator(): FilterComparator | undefined {
    return this.fnCompare;
  }

  isCaseSensitive(): boolean | undefined {
    return this.bCaseSensitive;
  }

  isAnd(): boolean {
    return !!this.bAnd;
  }

  getFilters(): Filter[] | undefined {
    return this.aFilters?.slice();
  }

  appendFractionalSeconds1(digits: string): void {
    this.sFractionalSeconds1 = digits;
  }

  appendFractionalSeconds2(digits: string): void {
    this.sFractionalSeconds2 = digits;
  }

  /** The filter as an expression tree; with `includeOrigin` its nodes name their filters. */
  getAST(includeOrigin?: boolean): FilterNode {
    return toFilterTree(this, includeOrigin);
  }
}
export default Filter;

function fromArguments(
  subject: Filter[] | string,
  criterion: boolean | FilterTest | FilterOperator | undefined,
  value1: unknown,
  value2: unknown,
): FilterSettings {
  const settings: FilterSettings = { value1, value2 };

  if (Array.isArray(subject)) {
    settings.filters = subject;
  } else {
    settings.path = subject;
  }

  if (typeof criterion === 'boolean') {
    settings.and = criterion;
  } else if (typeof criterion === 'function') {
    settings.test = criterion;
  } else {
    settings.operator = criterion;
  }

  if (criterion === FilterOperator.Any || criterion === FilterOperator.All) {
    throw new Error(
      "The filter operators 'Any' and 'All' are only supported with the parameter object notation.",
    );
  }
  return settings;
}
