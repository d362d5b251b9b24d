import type { DataContext } from '../../chartmodel/types.ts';
import type PropertyManager from '../../property/PropertyManager.ts';
import DataContextUtils from '../util/DataContextUtils.ts';
import type { ParserOption } from './parseRules.ts';
import RuleParser, { type FieldLookup, type ParsedRules, type Test } from './RuleParser.ts';
import type { Analysis, OthersStyle, PropertyNames, RuleStyle } from './styles.ts';

/** What the rules ask of a dataset; a cross table has neither. */
export interface RuleDataset {
  type?: string | null;
  metadata?(id: string): readonly ReturnType<FieldLookup>[] | undefined;
  measures?(): readonly (string | { id: string })[] | undefined;
}

/** Parses and applies rules with what one chart knows: its properties, its type and its fields. */
export class RuleSource {
  properties: PropertyManager | null = null;
  statuses: PropertyManager | null = null;
  chartType = '';
  private _dataset: RuleDataset | null = null;
  private _measureNames: string[] = [];
  private readonly _metaCache = new Map<string, ReturnType<FieldLookup>>();

  setDataset(dataset: RuleDataset | null): void {
    const measures = dataset?.measures?.() ?? [];
    this._dataset = dataset;
    this._measureNames = measures.map((field) => (typeof field === 'string' ? field : field.id));
    this._metaCache.clear();
  }

  /** Nothing without a path. */
  read<T>(path: string | null | undefined): T | undefined {
    return path ? this.properties?.get<T>(path) : undefined;
  }

  /** A rule's times must be cut as those of the data are at present, or they would never be equal. */
  parserOption(): ParserOption {
    return {
      dataTimeLevel: this.statuses?.get<string[] | undefined>('timeLevels')?.[0] ?? null,
      showAsUTC: Boolean(this.read('general.showAsUTC')),
      originProps: this.properties,
    };
  }

  parse(style: RuleStyle, names: PropertyNames, others?: OthersStyle | null, part?: string) {
    const ignoreEmptyProperty =
      this.chartType.includes('bullet') && RuleParser.namesOf(names)[0] === 'pattern';
    const option = { ...this.parserOption(), ignoreEmptyProperty };
    return RuleParser.withProperty(style, names, others, (id) => this._fieldOf(id), option, part);
  }

  compile(selector: unknown): Test {
    return RuleParser.compile(selector, (id) => this._fieldOf(id), this.parserOption());
  }

  /** Measures are compared as numbers, also where a context holds them as texts. */
  analyze(context: unknown, parsed: ParsedRules, addition?: DataContext | null): Analysis | null {
    const numeric = (record: unknown) =>
      (parsed.rules.length > 0 && isContext(record)
        ? DataContextUtils.convertBigNumString(this._measureNames, record)
        : undefined) ?? {};
    return RuleParser.analyze(numeric(context), parsed, numeric(addition));
  }

  private _fieldOf(id: string): ReturnType<FieldLookup> {
    if (id && !this._metaCache.has(id)) {
      this._metaCache.set(id, this._dataset?.metadata?.(id)?.[0]);
    }
    return this._metaCache.get(id);
  }
}

/** A gap in a series has a text in place of a context. */
function isContext(value: unknown): value is DataContext {
  return typeof value === 'object' && value !== null;
}

export default RuleSource;
