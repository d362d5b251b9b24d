import type { DataContext } from '../../../../framework/chartmodel/types.ts';
import DataGraphics from '../../../../framework/common/util/DataGraphics.ts';
import DataUtils from '../../../../framework/common/util/DataUtils.ts';
import type InteractionService from '../../../../framework/interaction/InteractionService.ts';
import type { PeriodContext } from '../../../components/axis/renderer/TimeBodyRenderer.ts';
import BehaviorUtil from '../BehaviorUtil.ts';
import SelectionUtil from '../SelectionUtil.ts';

/** What the labels of axes stand for, and whether they select. */

const AxisLabels = {
  /** Whether labels may select several data points at once. */
  maySelect(service: InteractionService): boolean {
    return isSwitchedOn(service) && BehaviorUtil.selectionMode(service) !== 'SINGLE';
  },

  /** A single selection may also be one category. */
  maySelectCategory(service: InteractionService): boolean {
    return (
      AxisLabels.maySelect(service) ||
      (isSwitchedOn(service) && BehaviorUtil.selectionBehavior(service) === 'CATEGORY')
    );
  },

  /** The feed of the axis that holds a category label. */
  feedOf(label: Element): 'categoryAxis' | 'categoryAxis2' {
    return label.closest('.v-m-categoryAxis2') ? 'categoryAxis2' : 'categoryAxis';
  },

  /** The members that a category label stands for, within those for which its whole axis stands. */
  contextOf(label: Element): DataContext {
    const ctxOf = (node: Element | null) =>
      DataGraphics.getContext<{ ctx?: DataContext }>(node)?.ctx;
    const own = ctxOf(label) ?? {};
    const shared = ctxOf(label.closest('.v-axis'));

    return Array.isArray(own.or)
      ? { or: own.or.map((option) => membersOf({ ...option, ...shared })) }
      : membersOf({ ...own, ...shared });
  },

  categoryTargets(label: Element, service: InteractionService): string[] {
    return SelectionUtil.getDataPointIds(AxisLabels.contextOf(label), service);
  },

  /** What selects the period of a time label. A label that marks a moment has none. */
  periodOf(label: Element, service: InteractionService): DataContext | undefined {
    const period = DataGraphics.getContext<PeriodContext>(label);
    const field = service.getDataModel()?.timeAxis?.().metaData[0];

    return period?.rectX === undefined || !field
      ? undefined
      : { [field.id + SelectionUtil.RANGE_SUFFIX]: period.range };
  },

  /** The data points of a time label's period, for whose sake a selected range ends. */
  timeTargets(label: Element, service: InteractionService): string[] {
    const period = AxisLabels.periodOf(label, service);
    if (!period) {
      return [];
    }

    SelectionUtil.cleanRangeSelection(service);
    return SelectionUtil.getDataPointIds(period, service);
  },
};

function isSwitchedOn(service: InteractionService): boolean {
  return (
    Boolean(service.getProperties().get('interaction.selectability.axisLabelSelection')) &&
    BehaviorUtil.selectionMode(service) !== 'NONE'
  );
}

/** How a member is displayed does not tell which it is. */
function membersOf(context: DataContext): DataContext {
  const suffix = DataUtils.DIMENSION_DISPLAYNAME_SUFFIX;
  const isDisplayName = (key: string) =>
    key.endsWith(suffix) && Object.hasOwn(context, key.slice(0, -suffix.length));

  return Object.fromEntries(Object.entries(context).filter(([key]) => !isDisplayName(key)));
}

export default AxisLabels;
