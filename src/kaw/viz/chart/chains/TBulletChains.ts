import type { Chain } from '../../framework/binding/ChainRegistry.ts';
import BulletUtils from '../../framework/common/util/BulletUtils.ts';
import type BindingPass from './BindingPass.ts';
import buildTimeSeries from './buildTimeSeries.ts';
import FeedReaders from './FeedReaders.ts';
import TYChains from './TYChains.ts';

/** Bullet charts over time: a series for each colour and actual measure, with an item for each row. */
const TBulletChains: Chain<BindingPass> = {
  ...TYChains,
  GetMeasuresFromFlattable: (pass, binding) =>
    FeedReaders.measuresByRow(pass, binding.feed, pass.fieldsOf(binding)),

  GetBindingSeries(pass, results) {
    buildTimeSeries(pass, results, results.actualValues && 'actualValues');
    BulletUtils.bulletSetMinMax(results);
  },
};

export default TBulletChains;
