import FeedConst from '../feed/FeedConst.ts';
import type { Field } from '../feed/types.ts';
import type { BindingDef } from './BindingDef.ts';
import MetadataFactory from './MetadataFactory.ts';

/** What the services ask about the feeds of a chart type. */
const BindingDefUtils = {
  /** In the engine's order; none for an unknown type. */
  all(chartType: string): readonly BindingDef[] {
    return MetadataFactory.get(chartType)?.getBindingDefs() ?? [];
  },

  /** In the order in which the feeds get fields. */
  inFeedingOrder(chartType: string): readonly BindingDef[] {
    return MetadataFactory.get(chartType)?.getBindingDefsWithBVRSorting() ?? [];
  },

  get(chartType: string, feedId: string): BindingDef | undefined {
    return BindingDefUtils.all(chartType).find(({ id }) => id === feedId);
  },

  has(chartType: string, feedId: string): boolean {
    return !!BindingDefUtils.get(chartType, feedId);
  },

  supportMND(chartType: string): boolean {
    return BindingDefUtils.all(chartType).some(({ mndMode }) => mndMode !== 'none');
  },

  /** Whether two chart types have the same feeds. */
  equal(first: string, second: string): boolean {
    const [a, b] = [first, second].map((type) => MetadataFactory.get(type)?.getBindingDefs());
    return (
      first === second ||
      (!!a && a.length === b?.length && a.every((def, index) => def.equal(b[index])))
    );
  },

  /** Whether the feed takes fields of that kind. */
  support({ id, type, mndMode }: BindingDef, field: Field | undefined): boolean {
    if (!field || type !== 'Dimension') {
      return type === 'Measure' && field?.type === 'Measure';
    }
    if (id === FeedConst.ID_TIME_AXIS) {
      return field.dataType === FeedConst.DATA_TYPE_DATE;
    }
    return field.type === 'MND'
      ? mndMode !== 'none'
      : field.type === 'Dimension' && mndMode !== 'mndOnly';
  },
};

export default BindingDefUtils;
