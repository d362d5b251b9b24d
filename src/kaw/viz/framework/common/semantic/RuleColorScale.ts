import type { Selector } from '../../chartmodel/DataSelector.ts';
import LangManager from '../lang/LangManager.ts';
import fillPlaceholders from '../util/fillPlaceholders.ts';
import BulletStyles, { type BulletColorKey } from './BulletStyles.ts';
import type { ParsedRule } from './RuleParser.ts';
import type { OthersStyle, StyleProperties } from './styles.ts';

export interface RuleEntry {
  name: string;
  properties: StyleProperties;
  /** Selects the data points that are drawn in this style. */
  context: Selector;
}

/** What a legend lists of the data point style: the rules in their order, then the others. */
export class RuleColorScale {
  /** The legend shows none of the entries. */
  readonly _hideSemanticLegend: boolean;
  private readonly _entries: RuleEntry[];
  private readonly _hasOthers: boolean;

  constructor(rules: readonly ParsedRule[] = [], others?: OthersStyle | null, isHidden = false) {
    this._hideSemanticLegend = isHidden;
    this._entries = rules.map(({ displayName, properties = {}, dataContext }, index) => ({
      name: displayName ?? fillPlaceholders(LangManager.get('IDS_SEMANTIC_RANGE'), [index + 1]),
      properties,
      context: dataContext,
    }));

    const { displayName = '', properties, hideInLegend } = others ?? {};
    this._hasOthers = Boolean(properties) && !hideInLegend;
    if (properties && this._hasOthers) {
      const context = { not: rules.map((rule) => rule.dataContext) };
      this._entries.push({ name: displayName, properties, context });
    }
  }

  entries(): readonly RuleEntry[] {
    return this._entries;
  }

  getDomain(): string[] {
    return this._entries.map(({ name }) => name);
  }

  getRange(): StyleProperties[] {
    return this._entries.map(({ properties }) => properties);
  }

  /** Of a bullet chart: the bars that some entry gives a colour. */
  colorKeysInUse(): BulletColorKey[] {
    return BulletStyles.colorKeysInUse(this._entries);
  }

  /** Whether the last entry stands for the data points that no rule selects. */
  hasValidOthers(): boolean {
    return this._hasOthers;
  }
}

export default RuleColorScale;
