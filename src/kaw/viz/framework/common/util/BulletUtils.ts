import type { BindingResults, FieldMetadata, SeriesList } from '../../chartmodel/types.ts';

type Range = [number, number];

const _TIME_BULLET_MEASURES = ['actualValues', 'additionalValues', 'targetValues'] as const;

/** The value feeds of a bullet chart stand on one axis, so they share one range. */
const BulletUtils = {
  /** Gives the value feeds the range of all items, and the range that their fields declare. */
  bulletSetMinMax(results: BindingResults): void {
    const [minValue, maxValue] = rangeOfItems((results.series ?? []) as SeriesList);
    const declared = declaredRange(results);

    for (const feed of _TIME_BULLET_MEASURES) {
      if (results[feed]) {
        Object.assign(results[feed], { minValue, maxValue, maximizedDomain: declared });
      }
    }
  },
};

/** It always includes 0. An additional value counts alone and on top of the actual one. */
function rangeOfItems(seriesList: SeriesList): Range {
  let min = 0;
  let max = 0;

  for (const item of seriesList.flat()) {
    const [actual, additional, forecast, target] = [
      item?.actualValues,
      item?.additionalValues,
      item?.forecastValues,
      item?.targetValues,
    ].map((value) => Number(value) || 0);

    min = Math.min(min, actual, additional, actual + additional, forecast, target);
    max = Math.max(max, actual, additional, actual + additional, forecast, target);
  }
  return [min, max];
}

/** Null unless every field of the actual, target and forecast feeds declares both ends. */
function declaredRange(results: BindingResults): Range | null {
  const actual = sumsOf(results.actualValues?.metaData);
  const additional = sumsOf(results.additionalValues?.metaData) ?? [0, 0];
  const target = sumsOf(results.targetValues?.metaData);
  const forecast = sumsOf(results.forecastValues?.metaData);

  return (
    actual &&
    target &&
    forecast && [
      Math.min(actual[0] + additional[0], target[0], forecast[0]),
      Math.max(actual[1] + additional[1], target[1], forecast[1]),
    ]
  );
}

/** The sum of the negative minimums and that of the positive maximums. */
function sumsOf(fields: readonly FieldMetadata[] | undefined): Range | null {
  if (!fields || fields.some(({ min, max }) => (min ?? null) === null || (max ?? null) === null)) {
    return null;
  }
  return [
    fields.reduce((sum, { min }) => sum + Math.min(min!, 0), 0),
    fields.reduce((sum, { max }) => sum + Math.max(max!, 0), 0),
  ];
}

export default BulletUtils;
