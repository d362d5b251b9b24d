/*
 * Makes the chart's selection readable and settable through two computed entries of the status
 * manager. A read resolves the ids in the status `selectedDataPoints` to points and turns each
 * into a record with its data, units and names. A write goes the other way: it settles the mode,
 * turns the given items into one request and hands that to `processSelection`, so the ids are not
 * written here. A call that yields no request ends before any event is fired.
 */
import type { FieldDefinition } from '../../../../framework/chartmodel/datasetTypes.ts';
import type ModelDataPoint from '../../../../framework/chartmodel/ModelDataPoint.ts';
import type { DataContext } from '../../../../framework/chartmodel/types.ts';
import DataContextUtils from '../../../../framework/common/util/DataContextUtils.ts';
import DataUtils from '../../../../framework/common/util/DataUtils.ts';
import type InteractionService from '../../../../framework/interaction/InteractionService.ts';
import BehaviorUtil from '../BehaviorUtil.ts';
import DataPointNodes from '../DataPointNodes.ts';
import SelectionTreeUtil from '../SelectionTreeUtil.ts';
import SelectionUtil from '../SelectionUtil.ts';
import type { SelectionRequest } from '../selection/events.ts';
import type { SelectionObject } from '../selection/PointQueries.ts';
import TimeRange, { type DateTimeRange } from '../selection/TimeRange.ts';
import RuntimeSelectionHelperHandler from './RuntimeSelectionHelperHandler.ts';

export interface SelectedPointRecord {
  data: DataContext;
  /** By the ids of the measures that have one. */
  unit?: Record<string, string>;
  /** By field id: what a style rule calls it. */
  dataName?: Record<string, string>;
}

/**
 * The extra members sit on the array object itself, so spreading, mapping or turning it into JSON
 * keeps the records but drops them.
 */
export interface SelectionResult extends Array<SelectedPointRecord> {
  /** Where the lasso selects ranges of time. */
  dateTimeRange?: DateTimeRange | null;
  /** Where categories or series are selected as a whole. */
  category?: SelectionObject[];
  series?: SelectionObject[];
}

interface SelectionCall extends Pick<SelectionRequest, 'mode' | 'deselection' | 'fireEvents'> {
  items?: readonly (SelectionObject | null)[];
  /** The answer. */
  success?: boolean;
}

/**
 * A behavior without an entry, such as DATAPOINT, finds nothing here, and the result then gets
 * neither `category` nor `series`.
 */
const TREE_MEMBERS = new Map<string | undefined, 'category' | 'series'>([
  ['CATEGORY', 'category'],
  ['SERIES', 'series'],
]);

/** Puts the status behind the chart's `selection` in place: reading it tells, and setting it selects. */
export class SelectionAPIHandler {
  initialize(_event: unknown, service: InteractionService): void {
    service.getStatusManager().add('interaction.selectedDataPoints', {
      serializable: false,
      get: () => read(service),
      set: (call?: SelectionCall) => {
        // A setter can't return anything, so the answer is written into the caller's own object.
        // Setting undefined leaves the selection as it is.
        if (call) {
          call.success = select(call, service);
        }
      },
    });
    service.getStatusManager().add('interaction.selectedContexts', {
      serializable: false,
      get: () => selectedPoints(service).map((point) => point.context()),
    });
  }
}

/** All of it is a copy. */
function read(service: InteractionService): SelectionResult {
  // Without a data model the list is empty, and the records then come without units and names.
  const fields = service.getDataModel()?._rawData._FlatTableD?.data().metadata.fields ?? [];
  const result: SelectionResult = selectedPoints(service).map((point) =>
    recordOf(point, fields, service),
  );

  const lasso = service.getProperties().get('interaction.selectability.plotLassoMode');
  const mode = BehaviorUtil.selectionMode(service);
  // The property may be unset: `String` turns that into a text that doesn't match, where calling
  // `toUpperCase` directly would throw.
  if (String(lasso).toUpperCase() === 'RANGE' && mode !== 'SINGLE' && mode !== 'NONE') {
    result.dateTimeRange = TimeRange.describe(service);
  }

  const member = TREE_MEMBERS.get(BehaviorUtil.selectionBehavior(service));
  if (member && service.getStatus('selectionTrees')) {
    result[member] = SelectionTreeUtil.getSelectionResult(service);
  }
  return result;
}

function selectedPoints(service: InteractionService): ModelDataPoint[] {
  const ids = service.getStatus('selectedDataPoints') ?? [];
  // An id whose point isn't found adds nothing, so three ids with one unknown give two points.
  return ids.flatMap((id) => DataPointNodes.getDataPoint(id, service) ?? []);
}

function recordOf(
  point: ModelDataPoint,
  fields: readonly FieldDefinition[],
  service: InteractionService,
): SelectedPointRecord {
  const measures = fields.filter(({ semanticType }) => semanticType === 'Measure');
  // The rest pattern builds a new object without these two keys, so the `delete` below works on
  // that object and not on the one it was taken from.
  const { measureNames, _id, ...data } = DataContextUtils.convertBigNumString(
    measures.map(({ id }) => id),
    point.context(),
  );
  delete data[TimeRange.fieldId(service) + DataUtils.DIMENSION_PARSED_VALUE_SUFFIX];

  const { dataName = {} } =
    service
      .getSemanticManager()
      .analyzeDataPoint(
        'color,lineColor,lineType,pattern',
        point.context(),
        true,
        point.additionCtx(),
      ) ?? {};
  // A unit is listed only if the point has a value under that measure. With units on the measures
  // a and b and a point that has only a, the result is the unit of a alone.
  const units = measures.flatMap(({ id, unit }) =>
    unit && Object.hasOwn(data, id) ? [[id, unit]] : [],
  );
  // Goes by the fields and not by the keys of `dataName`, so a name under an id that is no field
  // is left out.
  const names = fields.flatMap(({ id }) =>
    Object.hasOwn(dataName, id) ? [[id, dataName[id]]] : [],
  );

  // Spreading `false` adds nothing, so a record without units or names lacks the member instead of
  // holding an empty object.
  return {
    data,
    ...(units.length > 0 && { unit: Object.fromEntries(units) }),
    ...(names.length > 0 && { dataName: Object.fromEntries(names) }),
  };
}

/** Answers false in the mode NONE, and where none of the points exists. */
function select(call: SelectionCall, service: InteractionService): boolean {
  const mode = RuntimeSelectionHelperHandler.modeOf(call, service);
  // Taken before `processSelection` is fired, because the check further down asks about the
  // selection that stood before this call.
  const previous = service.getStatus('selectedDataPoints') ?? [];
  const request = requestOf(call, mode, service);
  if (!request) {
    return false;
  }

  if (service.getStatus('rangeSelection')) {
    // the points beside a band have not faded
    TimeRange.end(service);
    service.fireEvent('clearPlot', { isGray: true });
  }
  service.fireEvent('processSelection', { ...request, fireEvents: call.fireEvents });
  if (previous.length > 0) {
    // it told of the former selection
    service.fireEvent('hideDetail', { mode: 'actionMode' });
  }
  // With the mode NONE only an empty list gets this far: the request to clear is still fired, but
  // the answer is false.
  return mode !== 'NONE';
}

/** An empty list clears in every mode. Unlike a click, a call never takes its own point out again. */
function requestOf(
  { items = [], deselection }: SelectionCall,
  mode: string | undefined,
  service: InteractionService,
): SelectionRequest | undefined {
  const removal = { mode: 'MULTIPLE', deselection: true };
  if (items.length === 0) {
    return { ...removal, targets: service.getStatus('selectedDataPoints') ?? [] };
  }
  // The mode NONE skips the lookup and so ends in the same refusal as items that match no point.
  const targets = mode === 'NONE' ? [] : SelectionUtil.getTargets(items, service);

  if (targets.length === 0) {
    return undefined;
  }
  if (deselection) {
    return { ...removal, targets, ctx: SelectionTreeUtil.applyFilterDimension(targets, service) };
  }
  // A null item becomes an empty context, so the contexts stay as many as the items.
  const contexts = items.map((item) => item?.data ?? {});
  const ctx = SelectionTreeUtil.wholesAmong(contexts, service);

  // Suppose the items match three points in the mode SINGLE. Where single points are selected,
  // only the first is passed on. Where categories, series or periods are selected, all three are,
  // since together they make up the one thing selected.
  return mode === 'SINGLE'
    ? { ctx, mode: 'EXCLUSIVE', targets: isOnePoint(service) ? targets[0] : targets }
    : { ctx, mode, targets };
}

function isOnePoint(service: InteractionService): boolean {
  const isByTime = service.getProperties().get('interaction.selectByTimeAxisGroup');
  return !isByTime && BehaviorUtil.selectionBehavior(service) === 'DATAPOINT';
}

export default SelectionAPIHandler;
