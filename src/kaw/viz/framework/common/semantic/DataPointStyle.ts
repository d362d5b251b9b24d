import type { DataContext } from '../../chartmodel/types.ts';
import LangManager from '../lang/LangManager.ts';
import TypeUtils from '../util/TypeUtils.ts';
import { RuleColorScale } from './RuleColorScale.ts';
import RuleParser, { type ParsedRule, type ParsedRules } from './RuleParser.ts';
import type { RuleSource } from './RuleSource.ts';
import type { Analysis, OthersStyle, PropertyNames, RuleStyle, StyleProperties } from './styles.ts';

/** For charts whose properties name no colour for the others. */
const fallbackColor = '#999999';

/** The data point style of a chart at one moment. Its rules are parsed once for each question. */
export class DataPointStyle {
  private readonly _style: RuleStyle;
  private readonly _isOverride: boolean;
  private readonly _source: RuleSource;
  private readonly _parsed = new Map<string, ParsedRules>();

  constructor(style: RuleStyle, isOverride: boolean, source: RuleSource) {
    this._style = style;
    this._isOverride = isOverride;
    this._source = source;
  }

  hasRuleFor(names: PropertyNames): boolean {
    return Boolean(this._style.rules?.some((rule) => sets(rule?.properties, names)));
  }

  othersHas(names: PropertyNames): boolean {
    const values = RuleParser.pick(this._style.others?.properties, RuleParser.namesOf(names));
    return Object.values(values).some(TypeUtils.isExist);
  }

  /** Whether a rule or the others style sets one of the properties. */
  has(names: PropertyNames): boolean {
    return this.hasRuleFor(names) || this.othersHas(names);
  }

  changesColors(): boolean {
    return this.has(['color', 'lineColor']);
  }

  /** Null outside override mode. Where colours are overridden, the others always have one. */
  others(names: PropertyNames): OthersStyle | null {
    if (!this._isOverride) {
      return null;
    }
    const { others } = this._style;
    const list = RuleParser.namesOf(names);
    const properties = RuleParser.pick(others?.properties, list);
    if (list.includes('color') && this.changesColors()) {
      properties.color ||= this._defaultColor();
    }
    const displayName = others?.displayName ?? LangManager.get('IDS_SEMANTIC_OTHERS');
    return { ...others, properties, displayName, useDefaultOtherName: !others?.displayName };
  }

  analyze(context: unknown, names: PropertyNames, addition?: DataContext | null): Analysis | null {
    return this._style.rules ? this._source.analyze(context, this._parse(names), addition) : null;
  }

  /** The rules that set colours or, when asked, patterns, with one entry for the others. */
  mergeColorPatternRules(
    colorNames: string,
    withPatterns: boolean,
  ): { rules: ParsedRule[]; others: OthersStyle } {
    const names = withPatterns ? `${colorNames},pattern` : colorNames;
    return {
      rules: this._source.parse(this._style, names).rules,
      others: this.others(names) ?? {},
    };
  }

  /** Rules that only add to the palette are not listed unless one of them has a name. */
  isHiddenInLegend(): boolean {
    return !this._isOverride && !this._style.rules?.some((rule) => rule?.displayName);
  }

  colorScale(colorNames: string, withPatterns: boolean): RuleColorScale {
    const { rules, others } = this.mergeColorPatternRules(colorNames, withPatterns);
    const colored = rules.map((rule) => {
      const isEmpty = 'color' in rule.values && !rule.values.color;
      return isEmpty
        ? { ...rule, properties: { ...rule.properties, color: this._defaultColor() } }
        : rule;
    });
    return new RuleColorScale(colored, others, this.isHiddenInLegend());
  }

  private _parse(names: PropertyNames): ParsedRules {
    const key = String(names);
    let parsed = this._parsed.get(key);
    if (!parsed) {
      // who asks for the colour draws the outline too
      const asked = key === 'color' ? 'color,stroke,strokeWidth' : key;
      parsed = this._source.parse(this._style, asked, this.others(asked));
      this._parsed.set(key, parsed);
    }
    return parsed;
  }

  private _defaultColor(): string {
    return this._source.read<string>('plotArea.defaultOthersStyle.color') || fallbackColor;
  }
}

function sets(properties: StyleProperties | undefined, names: PropertyNames): boolean {
  return RuleParser.namesOf(names).some((name) => properties?.[name] !== undefined);
}

export default DataPointStyle;
