/*
 * Expects error 50016 when a chart would need far more places than it has rows.
 */
import { expect, it } from 'vitest';
import { drawChart } from '../../../../support/charts.ts';
import { catchErrors } from '../../../../support/dataModels.ts';

it.each([
  ['heatmap', 400, { categoryAxis: ['patient'], categoryAxis2: ['drug'], color: ['packs'] }],
  ['stacked_column', 8_000, { categoryAxis: ['patient'], color: ['drug'], valueAxis: ['packs'] }],
])(
  'refuses a %s of a page whose %i rows leave nearly all places empty',
  (type, count, bindings) => {
    catchErrors();
    // No patient or drug repeats, so 400 rows span 400 × 400 = 160,000 places and fill 400.
    const rows = Array.from({ length: count }, (_, row) => ({
      patient: row,
      drug: -row,
      packs: 1,
    }));
    expect(() => drawChart({ type, rows, bindings })).toThrow('[50016]');
  },
);
