import type { RuleStyle, StyleRule } from './styles.ts';

/** The first row that matches the chart type counts; other charts draw every pattern. */
const supportedPatterns: [chartTypes: RegExp, patterns: string[]][] = [
  [
    /bar|column|combination|bubble|bullet/,
    ['diagonalLightStripe', 'diagonalStripe', 'reverseDiagonalStripe', 'noFill'],
  ],
  [/line/, ['solid', 'noFill']],
];

/** A copy of the style without the patterns that the chart type cannot draw. */
function withSupportedPatterns(style: RuleStyle, chartType: string): RuleStyle {
  const isRestricted = chartType.startsWith('info/') && !chartType.startsWith('info/talmeer');
  const patterns = isRestricted && supportedPatterns.find(([types]) => types.test(chartType))?.[1];
  if (!patterns) {
    return style;
  }

  const restrict = <Rule extends StyleRule>(rule: Rule): Rule => {
    const { pattern, ...properties } = rule?.properties ?? {};
    return typeof pattern !== 'string' || patterns.includes(pattern)
      ? rule
      : { ...rule, properties };
  };
  return {
    ...style,
    rules: style.rules?.map(restrict),
    others: style.others && restrict(style.others),
  };
}

export default withSupportedPatterns;
