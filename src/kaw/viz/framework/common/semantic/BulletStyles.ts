/** A bullet shows up to three bars, so its rules may give a colour for each of them. */
import isPlainObject from '../../../../base/util/isPlainObject.ts';
import type { RuleStyle, StyleRule } from './styles.ts';

const colorKeys = ['actualColor', 'additionalColor', 'forecastColor'] as const;

export type BulletColorKey = (typeof colorKeys)[number];

const BulletStyles = {
  /**
   * A copy of the style in which each rule has its colours as `barColors`, and as `color` that of
   * the actual value alone. A single colour is the actual value's.
   */
  convert(style: RuleStyle): RuleStyle {
    return {
      ...style,
      rules: style.rules?.map(withBarColors),
      others: style.others && withBarColors(style.others),
    };
  },

  /** The bars that one of the rules gives a colour, in drawing order. */
  colorKeysInUse(rules: readonly StyleRule[]): BulletColorKey[] {
    const colors = rules.map((rule) => rule?.properties?.barColors);
    return colorKeys.filter((key) =>
      colors.some((ofRule) => isPlainObject(ofRule) && key in ofRule),
    );
  },
};

function withBarColors<Rule extends StyleRule>(rule: Rule): Rule {
  const color: unknown = rule?.properties?.color;
  if (color === undefined) {
    return rule;
  }
  const barColors = isPlainObject(color) ? color : { actualColor: color };
  return { ...rule, properties: { ...rule.properties, color: barColors.actualColor, barColors } };
}

export default BulletStyles;
