/*
 * Turns the context of a data point, which maps field ids to values, into tooltip rows. The
 * extraction matches the context's keys with the fields of the data model, builds a row for each
 * match and then sorts the rows into groups. Names and formats come from the field metadata, while
 * the units and the key of a period's total are read from the status manager. The helpers for
 * context, fields, units and totals also serve the steps that chart families apply to these rows.
 */
import type { DataModel } from '../../../../framework/chartmodel/DataModel.ts';
import type {
  DataContext,
  DimensionValue,
  FieldMetadata,
} from '../../../../framework/chartmodel/types.ts';
import LangManager from '../../../../framework/common/lang/LangManager.ts';
import Constants from '../../../../framework/common/util/Constants.ts';
import DataUtils from '../../../../framework/common/util/DataUtils.ts';
import type { InteractionService } from '../../../../framework/interaction/InteractionService.ts';
import DataPointNodes from '../DataPointNodes.ts';
import type { TooltipRow, TooltipRows, TooltipTarget } from './types.ts';

/** Their fields travel with a data point, but are not drawn. */
const CARRIED_FEEDS = ['context', 'additionInfo'];

/** The rows that the fields of a data point give, whatever the chart type. */
const PointRows = {
  /** Dimensions, then measures; of each first those that are drawn, then those for tooltips only. */
  extract(target: TooltipTarget, service: InteractionService): TooltipRows {
    const model = service.getDataModel();
    const context = PointRows.contextOf(target, service);
    if (!model || !context) {
      return [];
    }
    // Rows follow the order of the context's keys. A key that matches no field and is not the
    // recap key, such as that of a display name, gives no row.
    const keys = Object.keys(context).filter((key) => key !== Constants.BINDING.MEASURE_NAMES);
    const bound = PointRows.boundFields(model);
    const carried = model.context?.().metaData.filter((field) => field.showInTooltip) ?? [];
    const recapKey = service.getStatusManager().get(Constants.RECAP.RECAP_KEY);
    const drawnRows: TooltipRow[] = [];
    const carriedRows: TooltipRow[] = [];

    for (const key of keys) {
      const field = bound.find(({ id }) => id === key);
      const extra = carried.find(({ id }) => id === key);

      if (field?.type) {
        drawnRows.push(rowOf(field, context, service, field.type === 'Measure'));
      } else if (key === recapKey) {
        drawnRows.push(PointRows.recapRow(context[key], service));
      } else if (extra) {
        // A carried measure is not converted: its value stays as given and strValue is null.
        carriedRows.push(rowOf(extra, context, service, false));
      }
    }
    const rows = [...drawnRows, ...carriedRows];
    const isDimension = (row: TooltipRow) => row.type === 'Dimension';
    // Filtering twice keeps the order within each group: drawn rows M1, D1 and a carried dimension
    // D2 become D1, D2, M1.
    return [...rows.filter(isDimension), ...rows.filter((row) => !isDimension(row))];
  },

  contextOf(target: TooltipTarget, service: InteractionService): DataContext | undefined {
    // The target may bring its context along; a node or an id is looked up instead, with undefined
    // if there is no such point.
    return typeof target === 'object' && 'context' in target
      ? target.context
      : DataPointNodes.getDataPoint(target, service)?.context();
  },

  /** The fields of the chart's feeds, in their order. */
  boundFields(model: DataModel | null | undefined): FieldMetadata[] {
    // Without a model the list is empty, so callers need no check of their own.
    return Object.entries(model?.getBindingMetaData() ?? {}).flatMap(([feed, fields]) =>
      CARRIED_FEEDS.includes(feed) ? [] : fields,
    );
  },

  /** The total at the end of a waterfall's period, in the format and unit of its measure. */
  recapRow(value: unknown, service: InteractionService): TooltipRow {
    const { id, formatString } = service.getDataModel()?.valueAxis?.().metaData[0] ?? {};
    // An empty title also falls back to the standard text, hence || and not ??.
    const title = service.getProperties().get<string | null>('plotArea.dataLabel.recapTitle');
    const name = title || LangManager.get('IDS_END_OF_PERIOD');

    return { id, name, type: 'Measure', value, formatString, ...unitOf(id, service), recap: true };
  },

  unitOf,
};

export default PointRows;

function rowOf(
  { id, name, type, formatString }: FieldMetadata,
  context: DataContext,
  service: InteractionService,
  isNumber: boolean,
): TooltipRow {
  const given = context[id] as DimensionValue | undefined;
  const value = DataUtils.getDimensionValue(given);
  // Missing values are kept from Number, which would turn null into 0. Text is kept in strValue
  // besides, since a number cannot hold every digit: "9007199254740993" would become
  // 9007199254740992.
  const isMissing = value === null || value === undefined;
  const display = DataUtils.isPlainValue(given)
    ? context[id + Constants.DIMENSION_DISPLAYNAME_SUFFIX]
    : given?.d;
  const row: TooltipRow = {
    id,
    name: name ?? id,
    value: isNumber && !isMissing ? Number(value) : value,
    strValue: isNumber && typeof value === 'string' ? value : null,
    type,
    formatString,
    ...unitOf(id, service),
  };

  if (display !== null && display !== undefined) {
    // The key "value.v" is set even when its value is undefined; that is the mark by which
    // FamilyRows.withoutHiddenMembers finds the rows to drop.
    const isHidden = isMissing && service.getProperties().get('general.hideNoValueLabel');
    row['value.d'] = String(display);
    row['value.v'] = isHidden ? undefined : value;
  }
  return row;
}

function unitOf(id: string | undefined, service: InteractionService): Pick<TooltipRow, 'unit'> {
  const units = service.getStatusManager().get<Record<string, string> | null>('data.unit');
  // Gives an empty object rather than an undefined unit, so that spreading it into a row adds no
  // key.
  return id !== undefined && units && Object.hasOwn(units, id) ? { unit: units[id] } : {};
}
