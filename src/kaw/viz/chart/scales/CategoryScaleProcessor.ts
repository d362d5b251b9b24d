/*
 * Makes a category scale from a feed, turning its lists of values by field into one row for each
 * category; without a list there is no scale.
 */
import type { DimensionResult } from '../../framework/chartmodel/types.ts';
import ArrayUtils from '../../framework/common/util/ArrayUtils.ts';
import { CategoryScale } from './CategoryScale.ts';

/** Builds the scale of a feed of categories. */
const CategoryScaleProcessor = {
  createCategoryScale({ values }: DimensionResult): CategoryScale | undefined {
    return Array.isArray(values)
      ? new CategoryScale(ArrayUtils.transpose(values), [0, 1])
      : undefined;
  },
};

export default CategoryScaleProcessor;
