/*
 * Placeholder data is built once, in the constructor, and kept with the type it was built for. The
 * getters hand out the stored references and nothing here builds anew, so a change of type or
 * feeds takes a new instance.
 */
import type { CrosstableValue } from '../../framework/chartmodel/datasetTypes.ts';
import type { EngineFeed } from '../common/feeds/engineFeeding.ts';
import type FeedItem from '../common/feeds/FeedItem.ts';
import FakeDataUtils from '../common/utils/FakeDataUtils.ts';

/** The placeholders of one chart. */
export class FakeDataService {
  static feedItems2feed = FakeDataUtils.feedItems2feed;

  readonly _vizType: string;
  readonly _vizDataset: CrosstableValue;
  readonly _vizFeeding: EngineFeed[];

  constructor(type: string, dataset: CrosstableValue, feeds: readonly FeedItem[]) {
    const built = FakeDataUtils.buildFakeData(type, feeds, dataset);
    this._vizType = type;
    this._vizDataset = built.dataset;
    this._vizFeeding = built.feeding;
  }

  getVizType(): string {
    return this._vizType;
  }

  getVizDataset(): CrosstableValue {
    return this._vizDataset;
  }
}
export default FakeDataService;
