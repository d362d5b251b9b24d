import serialization from '../../../api/serialization.ts';
import type { ChartBinding } from '../../../framework/binding/types.ts';
import FeedConst from '../../../vizservices/common/feed/FeedConst.ts';
import type { Feeds, LightWeightFeedItem } from '../../../vizservices/common/feed/types.ts';
import MetadataFactory from '../../../vizservices/common/metadata/MetadataFactory.ts';
import BindingService from '../../../vizservices/service/binding/BindingService.ts';
import BVRService from '../../../vizservices/service/bvr/BVRService.ts';
import FeedService from '../../../vizservices/service/feed/FeedService.ts';
import { FlattenedDataset } from '../../data/FlattenedDataset.ts';
import { FeedItem } from '../common/feeds/FeedItem.ts';
import type { VizFrame } from '../VizFrame.ts';

/** Its names are what a page gives that leaves the type to its user. */
const COLUMN = 'info/column';

interface UserFeeds {
  feeds: FeedItem[];
  vizType: string;
  /** The fields that they had when the stand-ins were made, and those of the stand-ins. */
  fields: string;
  standInFields: string;
}

/** The feeds of a chart control, as bindings for the engine and across changes of the chart type. */
export class FrameFeeds {
  private readonly _control: VizFrame;
  /** The items of the last rendering or switch. */
  private _known: FeedItem[] = [];
  /** What the user gave, while other feeds stand in for another type. */
  private _userFeeds: UserFeeds | undefined;

  constructor(control: VizFrame) {
    this._control = control;
  }

  /** Whether the user has given others since then. They are meant for the type that comes. */
  areNew(): boolean {
    const items = this._control.getFeeds();
    return items.length !== this._known.length || items.some((item) => !this._known.includes(item));
  }

  /** New feeds are the user's from now on. Those that only make a column chart are carried over. */
  adopt(type: string): void {
    const make = (one: string) => FeedService.validate(one, this.read(one)).valid;

    this.forgetSaved();
    this._markKnown();
    if (!make(type) && make(COLUMN)) {
      this.follow(COLUMN, type);
    }
  }

  /** With the ids that the engine has for them today. */
  read(type: string, items = this._control.getFeeds()): LightWeightFeedItem[] {
    for (const item of items) {
      const id = serialization.feedsIdToBindingId(type, item.getUid());
      if (id) {
        item.setProperty('uid', id, true);
      }
    }
    const feeds = FeedItem.toLightWeightFmt(items).filter((feed) => !!feed);
    return type.endsWith('bullet') ? toBulletFeeds(feeds) : feeds;
  }

  /** The names of the measures go where the chart type wants them. */
  toBindings(type: string, feeds: Feeds, datasetType: string): ChartBinding[] {
    const names = { id: FeedConst.ID_MND, type: FeedConst.TYPE_MND };
    const { feedItems } = BVRService.suggestFeeds(type, feeds, [names]);
    return BindingService.generateBindings(type, feedItems, datasetType);
  }

  /**
   * Carries the user's fields over to the new type. Going back to the user's type gives the user's feeds.
   * Meanwhile these are dependents of the control, so that their bindings go on.
   */
  follow(from: string, to: string): void {
    const control = this._control;
    if (!MetadataFactory.get(from) || !MetadataFactory.get(to)) {
      return;
    }
    this._keepChangedStandIns();
    const { feeds: given, vizType } = this._userFeeds ?? {
      feeds: control.getFeeds(),
      vizType: from,
    };
    const isBack = vizType === to;
    const feeds = isBack
      ? given
      : FeedItem.fromLightWeightFmt(
          BVRService.switchFeeds(vizType, this._readWithDates(vizType, given), to).feedItems,
        );

    for (const feed of given) {
      control.addDependent(feed);
    }
    control.destroyAggregation('feeds', true);
    for (const feed of feeds) {
      control.addAggregation('feeds', feed, true);
    }
    this._userFeeds = isBack
      ? undefined
      : { feeds: given, vizType, fields: fieldsOf(given), standInFields: fieldsOf(feeds) };
    this._markKnown();
  }

  /** Whether the user's feeds have got other fields, which the stand-ins show from now on. */
  followFields(type: string): boolean {
    this._keepChangedStandIns();
    const saved = this._userFeeds;
    const isChanged = !!saved && fieldsOf(saved.feeds) !== saved.fields;
    if (isChanged) {
      this.follow(type, type);
    }
    return isChanged;
  }

  /** The present feeds are the user's from now on. */
  forgetSaved(): void {
    for (const feed of this._userFeeds?.feeds ?? []) {
      if (this._control.indexOfDependent(feed) >= 0) {
        feed.destroy();
      }
    }
    this._userFeeds = undefined;
  }

  private _markKnown(): void {
    this._known = this._control.getFeeds();
  }

  /** Feeds name their fields. Which of them can go to a time axis stands in the dataset. */
  private _readWithDates(type: string, items: FeedItem[]): LightWeightFeedItem[] {
    const dataset = this._control.getDataset();
    const dates = (dataset instanceof FlattenedDataset ? dataset.getDimensions() : [])
      .filter((one) => one.getDataType()?.toLowerCase() === 'date')
      .map((one) => one.getIdentity() || one.getName());
    const feeds = this.read(type, items);

    for (const field of feeds.flatMap(({ values }) => values)) {
      if (dates.includes(field.id)) {
        field.dataType = FeedConst.DATA_TYPE_DATE;
      }
    }
    return feeds;
  }

  /** Stand-ins to which the page has given other fields are the user's feeds from now on. */
  private _keepChangedStandIns(): void {
    const saved = this._userFeeds;
    if (saved && fieldsOf(this._control.getFeeds()) !== saved.standInFields) {
      this.forgetSaved();
    }
  }
}

export default FrameFeeds;

/** A bullet chart that is fed like a bar chart shows the first measure with the second added. */
function toBulletFeeds(feeds: LightWeightFeedItem[]): LightWeightFeedItem[] {
  if (feeds.some(({ id }) => id === 'actualValues')) {
    return feeds;
  }
  return feeds.flatMap((feed) =>
    feed.id === 'valueAxis'
      ? ['actualValues', 'additionalValues'].map((id, index) => ({
          ...feed,
          id,
          values: feed.values.slice(index, index + 1),
        }))
      : feed,
  );
}

function fieldsOf(items: FeedItem[]): string {
  return JSON.stringify(FeedItem.toLightWeightFmt(items).map((feed) => feed?.values));
}
