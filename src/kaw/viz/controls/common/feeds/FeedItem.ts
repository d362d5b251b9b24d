/*
 * Holds the id, type and values of one feed and turns them to JSON and back. The static converters
 * pass an item or a list to Utils and the values to AnalysisObject. Cloning runs through both
 * converters, so a field that one of them leaves out is lost in copies as well.
 */
import className from '../utils/className.ts';
import Utils from '../utils/Utils.ts';
import AnalysisObject, { type AnalysisObjectJSON } from './AnalysisObject.ts';

export interface FeedItemJSON {
  id: string;
  type: string;
  values: AnalysisObjectJSON[] | null;
}

/** What is put onto one feed of a chart. */
export class FeedItem {
  static {
    className(this, 'kaw.viz.controls.common.feeds.FeedItem');
  }

  private readonly _id: string;
  private readonly _type: string;
  private _values: AnalysisObject[] | undefined;

  /** The type is one of the feed item types. */
  constructor(id: string, type: string, values?: AnalysisObject[]) {
    this._id = id;
    this._type = type;
    this._values = values;
  }

  static toJSON(item: FeedItem | readonly FeedItem[] | null | undefined) {
    return Utils.toJSON(
      item,
      (one): FeedItemJSON => ({
        id: one._id,
        type: one._type,
        values: AnalysisObject.toJSON(one._values),
      }),
    );
  }

  static fromJSON(json: FeedItemJSON | readonly FeedItemJSON[] | null | undefined) {
    return Utils.fromJSON(
      json,
      ({ id, type, values }) => new FeedItem(id, type, AnalysisObject.fromJSON(values)),
    );
  }

  id(): string {
    return this._id;
  }

  type(): string {
    return this._type;
  }

  values(): AnalysisObject[];
  values(values: AnalysisObject[]): this;
  /**
   * Goes by the number of arguments, not by their value. The getter hands out the held array
   * itself, so changes made to it reach this item.
   */
  values(...given: [] | [AnalysisObject[]]) {
    if (given.length === 0) {
      return this._values;
    }
    [this._values] = given;
    return this;
  }

  hasValues(): boolean {
    // A missing list and an empty one both count as no values.
    return !!this._values && this._values.length > 0;
  }

  /** The copy has copies of the values, too. */
  clone(): FeedItem {
    return FeedItem.fromJSON(FeedItem.toJSON(this));
  }
}
export default FeedItem;
