import { declareClass } from '../../../../../ui/base/declareClass.ts';
import type { Arguments } from '../../../../../ui/base/declared.ts';
import { Element } from '../../../../../ui/core/Element.ts';
import type { FeedItem as AuthoringItem } from '../../../../controls/common/feeds/FeedItem.ts';
import FeedConst from '../../../../vizservices/common/feed/FeedConst.ts';
import type { Field, LightWeightFeedItem } from '../../../../vizservices/common/feed/types.ts';
import { AnalysisObject } from './AnalysisObject.ts';

/** Says which measures or dimensions of the dataset go on one feed of the chart, such as an axis. */
export class FeedItem extends Element {
  static {
    declareClass(this, 'kaw.viz.zt5.controls.common.feeds.FeedItem', {
      metadata: {
        library: 'kaw.viz',
        properties: {
          uid: { type: 'string', group: 'Misc', defaultValue: null },
          /** "Measure" or "Dimension". */
          type: { type: 'string', group: 'Misc', defaultValue: null },
          /** Names of columns, "MND" for the names of the measures, or analysis objects. */
          values: { type: 'any[]', group: 'Misc', defaultValue: null },
        },
      },
    });
  }

  constructor(...args: Arguments<FeedItem>) {
    super(...args);
  }

  /** An item without a uid or a type leaves its place empty. */
  static toLightWeightFmt(items: ArrayLike<FeedItem>): (LightWeightFeedItem | undefined)[] {
    return Array.from(items, (item) => {
      const [id, type] = [item.getUid(), item.getType()];
      const values: unknown[] = item.getValues() ?? [];
      return id && type
        ? { id, type, values: values.flatMap((value) => toFields(value, id, type)) }
        : undefined;
    });
  }

  /** For the authoring library. An item without a uid or a type leaves its place empty. */
  static toVizControlsFmt(items: ArrayLike<FeedItem>): (AuthoringItem | undefined)[] {
    const Target = kaw.ui.requireSync<new (...given: unknown[]) => AuthoringItem>(
      'kaw/viz/controls/common/feeds/FeedItem',
    );
    return Array.from(items, (item) => {
      const [id, type] = [item.getUid(), item.getType()];
      const values: unknown[] = item.getValues() ?? [];
      return id && type
        ? new Target(
            id,
            type,
            AnalysisObject.toVizControlsFmt(
              values.flatMap<AnalysisObject | Field>((value) =>
                value instanceof AnalysisObject ? [value] : toFields(value, id, type),
              ),
            ),
          )
        : undefined;
    });
  }

  static fromVizControlsFmt(items: ArrayLike<AuthoringItem>): FeedItem[] {
    return Array.from(items, (item) => {
      const dependents = AnalysisObject.fromVizControlsFmt(item.values() ?? []);
      return new FeedItem({ uid: item.id(), type: item.type(), dependents }).setValues(dependents);
    });
  }

  /** The analysis objects end with their item. */
  static fromLightWeightFmt(feeds: ArrayLike<LightWeightFeedItem>): FeedItem[] {
    return Array.from(feeds, ({ id, type, values }) => {
      const dependents = AnalysisObject.fromLightWeightFmt(values);
      return new FeedItem({ uid: id, type, dependents }).setValues(dependents);
    });
  }
}

export default FeedItem;

/** Whatever stands on the time axis is a date. A value that names no field gives none. */
function toFields(value: unknown, feedId: string, feedType: string): Field[] {
  const isTime = feedId === FeedConst.ID_TIME_AXIS;

  if (value instanceof AnalysisObject) {
    return AnalysisObject.toLightWeightFmt([isTime ? value.setDataType('date') : value]);
  }
  if (typeof value !== 'string') {
    return [];
  }
  const type = value === FeedConst.ID_MND ? FeedConst.TYPE_MND : feedType;
  return [{ id: value, type, ...(isTime && { dataType: FeedConst.DATA_TYPE_DATE }) }];
}
