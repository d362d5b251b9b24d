/** What the tooltips of chart families add to the rows of a data point, or leave out. */
import LangManager from '../../../../framework/common/lang/LangManager.ts';
import Constants from '../../../../framework/common/util/Constants.ts';
import DataGraphics from '../../../../framework/common/util/DataGraphics.ts';
import type { InteractionService } from '../../../../framework/interaction/InteractionService.ts';
import type { NodeData } from '../../../components/plots/types.ts';
import DataPointMarks from '../../../components/util/DataPointMarks.ts';
import BehaviorUtil from '../BehaviorUtil.ts';
import PointRows from './PointRows.ts';
import type { TooltipRow, TooltipRows, TooltipTarget } from './types.ts';

/** It may change the rows that it is given. */
export type RowStep = (
  rows: TooltipRows,
  target: TooltipTarget,
  service: InteractionService,
) => TooltipRows;

interface MarkData extends NodeData {
  percentage?: number;
  /**
   * In radians, since sliceShare divides their difference by a full turn.
   */
  startAngle?: number;
  endAngle?: number;
  recap?: { value: number };
}

/**
 * Some steps change the given array and others return a new one, so a caller has to go on with the
 * result. Properties set on the array, such as timeDimensions, do not survive a filter: steps that
 * mark rows belong after those that drop them.
 */
const FamilyRows = {
  sliceShare(rows, target, service) {
    const data = dataOf(target);
    if (!data || !isNode(target)) {
      return rows;
    }
    // The angles are read from the node's first child, the percentage from the node itself.
    const { startAngle = 0, endAngle = 0 } =
      DataGraphics.getData<MarkData>(target.firstChild) ?? {};
    // A slice from 0 to π/2 without a percentage of its own gets 0.25.
    const percentage = data.percentage ?? (endAngle - startAngle) / (2 * Math.PI);
    const isFirst = service.getProperties().get('tooltip.bodyMeasureValue.type') === 'percentage';

    for (const row of boundMeasures(rows, service)) {
      // The text of a measure, where there is one, goes before the number made from it. The row's
      // own value stays as it is; bothValue carries the pair.
      const value = row.strValue ?? row.value;
      row.bothValue = { value, percentage, primaryKey: isFirst ? 'percentage' : 'value' };
    }
    return rows;
  },

  // Unlike sliceShare, this replaces the value of the rows by the share, and the measured value
  // remains in bothValue.
  stackShare(rows, target, service) {
    giveShare(boundMeasures(rows, service), target, service);
    return rows;
  },

  /** The measure that gives a mekko's widths keeps its value. */
  heightShare(rows, target, service) {
    // The first field of the value axis gives the height, so its row alone gets the share.
    const height = service.getDataModel()?.getBindingMetaData().valueAxis?.[0];
    const shares = boundMeasures(rows, service).filter(({ id }) => id === height?.id);

    giveShare(shares, target, service);
    return rows;
  },

  markTimes(rows, _target, service) {
    const fields = service.getDataModel()?.timeAxis?.().metaData ?? [];

    // These are positions in rows, which DetailRows uses to mark the times, so a later change of
    // order would make them point at other rows.
    rows.timeDimensions = [...rows.keys()].filter((index) =>
      fields.some(({ id }) => id === rows[index].id),
    );
    return rows;
  },

  /** The lower axis of a time bubble chart shows a measure as times. */
  markTimeMeasure(rows, _target, service) {
    const field = service.getDataModel()?.getBindingMetaData().valueAxis?.[0];
    const measures = rows.filter(({ type }) => type === 'Measure');

    // The index counts measures, not rows: for a time, measure A and measure B, with B on the
    // value axis, it is 1, although B is the third row. It is -1 if no measure matches.
    return Object.assign(rows, { timeMeasure: measures.findIndex(({ id }) => id === field?.id) });
  },

  /** Where whole periods are selected: the time, then a row for each bar of the period, and its total. */
  wholePeriod(rows, target, service) {
    if (!isNode(target) || !service.getProperties().get('interaction.selectByTimeAxisGroup')) {
      return rows;
    }
    // Needs markTimes to have run: without timeDimensions the time would count as a member and
    // become part of the name of each bar.
    const times = rows.timeDimensions?.map((index) => rows[index]) ?? [];
    const members = rows.filter((row) => row.type === 'Dimension' && !times.includes(row));
    // One format serves all bars, that of the last measure row. The measure rows themselves are
    // left out of the result, as the bars take their place.
    const formatString = rows.findLast((row) => row.type === 'Measure')?.formatString;
    const bars = BehaviorUtil.getDataPointsByTimeField(target, service).flatMap((node) => {
      const { color, recap } = dataOf(node) ?? {};
      const bar = { ...barRow(node, members, service), formatString, color };
      return recap ? [bar, PointRows.recapRow(recap.value, service)] : [bar];
    });

    // The times now come first, so their positions are counted anew: a time that was row 2 becomes
    // row 0.
    return Object.assign([...times, ...bars], { timeDimensions: [...times.keys()] });
  },

  withoutWaterfallType(rows, _target, service) {
    const field = service.getDataModel()?.waterfallType?.().metaData[0];
    return field ? rows.filter(({ id }) => id !== field.id) : rows;
  },

  withoutHiddenMembers(rows, _target, service) {
    // PointRows sets "value.v" to undefined for a missing value that is to be hidden. Rows without
    // that key have no display text and stay, hence the test for the key before its value.
    return service.getProperties().get('general.hideNoValueLabel')
      ? rows.filter((row) => !('value.v' in row) || row['value.v'] !== undefined)
      : rows;
  },

  /** The target may be the label of a point. */
  addSeriesType(rows, target, service) {
    if (!isNode(target)) {
      return rows;
    }
    // A label shares its data id with its point, and the series type is read from the point's
    // node.
    const node = target.classList.contains(Constants.CSS.CLASS.DATAPOINT)
      ? target
      : service
          .getNodes(service.NodeType.DATA_POINT, false)
          .find((point) => DataPointMarks.getDataId(point) === DataPointMarks.getDataId(target));

    // Defined this way the property is neither enumerable nor writable: copying the rows by
    // spreading loses it, and defining it again with another value throws.
    return Object.defineProperty(rows, 'seriesType', { value: node && dataOf(node)?.seriesType });
  },
} satisfies Record<string, RowStep>;

export default FamilyRows;

function isNode(target: TooltipTarget): target is Element {
  return target instanceof Element;
}

function dataOf(target: TooltipTarget): MarkData | undefined {
  return isNode(target) ? DataGraphics.getData<MarkData>(target) : undefined;
}

/** The share of a point says nothing of a measure that is there for tooltips only. */
function boundMeasures(rows: TooltipRows, service: InteractionService): TooltipRow[] {
  const fields = PointRows.boundFields(service.getDataModel());
  // The list is new but the rows are the same objects, so what callers write to them shows in the
  // array they return.
  return rows.filter(
    ({ id, type }) => type === 'Measure' && fields.some((field) => field.id === id),
  );
}

function giveShare(rows: TooltipRow[], target: TooltipTarget, service: InteractionService): void {
  // A point given by its id has no node to read, so its share comes from the plot. An object that
  // is not a node yields no data, and the rows stay unchanged.
  const data =
    typeof target === 'object'
      ? dataOf(target)
      : { percentageValue: service.getPlot()?.mappingDataPointInfo(target)?.percentage };
  const context = PointRows.contextOf(target, service);
  if (!data || !context?.measureNames) {
    return;
  }
  // The measured value comes from the context, under the id that measureNames holds, and not from
  // the row.
  const [value, percentage] = [context[context.measureNames], data.percentageValue];

  for (const row of rows) {
    row.value = percentage;
    row.bothValue = { value, percentage, primaryKey: 'percentage' };
  }
}

/** Its name is that of its members and of its measure. */
function barRow(node: Element, members: TooltipRow[], service: InteractionService): TooltipRow {
  const context = PointRows.contextOf(node, service) ?? {};
  const { measureNames: id = '' } = context;
  const measure = PointRows.boundFields(service.getDataModel()).find((field) => field.id === id);
  // For each member the display name goes first, then the raw value, then the text for no value.
  // Members "North" and "Food" with the measure "Sales" give "North / Food / Sales".
  const names = members.map(
    ({ id: member = '' }) =>
      context[member + Constants.DIMENSION_DISPLAYNAME_SUFFIX] ??
      context[member] ??
      LangManager.get('IDS_ISNOVALUE'),
  );

  return {
    id,
    name: [...names, measure?.name ?? id].join(' / '),
    type: 'Measure',
    value: context[id],
    ...PointRows.unitOf(id, service),
  };
}
