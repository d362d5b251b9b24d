import type { CSSEntry } from './CSSMigrator.ts';

/** Completes the entries of single chart types and of groups by those that they share. */
function completeCSSModel(own: Record<string, CSSEntry>): Record<string, CSSEntry> {
  /** A selector of a later entry replaces that of an earlier one whole. */
  const join = (...names: string[]): CSSEntry =>
    Object.assign({}, ...names.map((name) => own[name]));
  const single = (type: string) => [type, join(type, 'single_default')];

  const common = join('default', 'single_default');
  const area = join('area', 'single_default', 'trellis_vertical', 'trellis_default');
  const horizontalArea = join(
    'horizontal_area',
    'single_default',
    'trellis_horizontal',
    'trellis_default',
  );

  return {
    ...own,
    ...Object.fromEntries(
      [
        'heatmap',
        '100_area',
        '100_horizontal_area',
        'dual_combination',
        'dual_horizontal_combination',
      ].map(single),
    ),
    default: common,
    number: common,
    tagcloud: common,
    area,
    trellis_area: area,
    trellis_100_area: area,
    horizontal_area: horizontalArea,
    trellis_horizontal_area: horizontalArea,
    trellis_100_horizontal_area: horizontalArea,
  };
}

export default completeCSSModel;
