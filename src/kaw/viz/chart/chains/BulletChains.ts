import type { Chain } from '../../framework/binding/ChainRegistry.ts';
import type { BindingResults } from '../../framework/chartmodel/types.ts';
import BulletUtils from '../../framework/common/util/BulletUtils.ts';
import assembleSeries from './assembleSeries.ts';
import BaseChains from './BaseChains.ts';
import type BindingPass from './BindingPass.ts';
import FeedReaders from './FeedReaders.ts';
import generateSeriesGetter from './generateSeriesGetter.ts';
import Placement from './Placement.ts';

/** Bullet charts: a series for each colour and actual measure, with an item for every category. */
const BulletChains: Chain<BindingPass> = {
  ...BaseChains,
  GetMeasuresFromFlattable: (pass, binding) =>
    FeedReaders.placedMeasures(pass, pass.fieldsOf(binding), { isBullet: true }),
  GetBindingSeries: generateSeriesGetter(buildBulletSeries),
};

/** The measures of the other value feeds belong to the actual measure at the same position. */
function buildBulletSeries(_pass: BindingPass, results: BindingResults): void {
  const feeds = ['color', 'actualValues'].filter((feed) => results[feed]);

  assembleSeries(results, feeds, ({ combination, measure, createItem }) =>
    (results.categoryAxis?.rowArray ?? []).map((_tuple, category) => {
      const positions = results.color ? [category, combination.positions[0]] : [category];
      return createItem(
        (values) => Placement.valueAt(values, positions),
        (values) => Placement.valueAt(values, [...positions, measure]),
      );
    }),
  );
  BulletUtils.bulletSetMinMax(results);
}

export default BulletChains;
