import type DataModel from '../../../framework/chartmodel/DataModel.ts';
import type { DataContext, DimensionResult } from '../../../framework/chartmodel/types.ts';
import Constants from '../../../framework/common/util/Constants.ts';
import DataUtils from '../../../framework/common/util/DataUtils.ts';
import type InteractionService from '../../../framework/interaction/InteractionService.ts';
import BehaviorUtil from './BehaviorUtil.ts';
import DataPointNodes from './DataPointNodes.ts';
import type { SelectionOutcome } from './selection/decideSelection.ts';
import type { SelectionRequest } from './selection/events.ts';
import SelectionTree, {
  type Level,
  type SelectionCondition,
  type SelectionConditions,
} from './selection/SelectionTree.ts';

export type SelectionKind = 'categoryAxis' | 'categoryAxis2' | 'series';

type Conditions = Partial<Record<SelectionKind, SelectionCondition[]>>;

declare module '../../../framework/interaction/events.ts' {
  interface InteractionStatuses {
    /** Null for a kind without dimensions. Each is built when it is first asked for. */
    selectionTrees: Map<SelectionKind, SelectionTree | null>;
  }
}

const KINDS_BY_BEHAVIOR = new Map<string | undefined, SelectionKind[]>([
  ['CATEGORY', ['categoryAxis', 'categoryAxis2']],
  ['SERIES', ['series']],
]);

const FEEDS: Record<SelectionKind, string[]> = {
  categoryAxis: ['categoryAxis'],
  categoryAxis2: ['categoryAxis2'],
  series: ['color', 'color2', 'shape'],
};

/** Keeps which categories or series of a chart are selected as a whole. */
const SelectionTreeUtil = {
  /** Begins with empty trees over the dimensions of the present data. */
  initSelectionTree(service: InteractionService): void {
    service.setStatus('selectionTrees', new Map());
  },

  /** Whether an element of this kind may select under the chart's selection behaviour. */
  isSelectable(
    service: InteractionService,
    kind: 'DATAPOINT' | 'SERIES' | 'CATEGORY' | 'MBC',
  ): boolean {
    const [behavior, type] = [BehaviorUtil.selectionBehavior(service), service._getChartType()];

    if (kind !== 'DATAPOINT') {
      const isRefused = kind === 'SERIES' && type.includes('waterfall');
      return behavior === 'DATAPOINT' || (behavior === kind && !isRefused);
    }
    if (behavior === 'SERIES') {
      return !/bullet|timeseries_waterfall|heatmap/.test(type) && !!treeOf('series', service);
    }
    return behavior !== 'CATEGORY' || !!treeOf('categoryAxis', service);
  },

  /** By kind: those of the contexts that name categories or series as a whole. */
  wholesAmong(contexts: readonly DataContext[], service: InteractionService): Conditions {
    return byKind(service, (tree) => contexts.filter((context) => tree.namesWholes(context)));
  },

  /** By kind: the categories or series to which these points belong. */
  applyFilterDimension(ids: readonly string[], service: InteractionService): Conditions {
    const contexts = ids.map((id) => DataPointNodes.getDataPoint(id, service)?.context() ?? {});

    return byKind(service, (tree) =>
      contexts.map((context) => tree.filter(context)).filter((condition) => condition !== null),
    );
  },

  /** Follows a change of the selection, which the conditions describe. */
  applyDimensionalSelection(
    service: InteractionService,
    conditions: SelectionRequest['ctx'],
    { isDeselect, isReplaced }: SelectionOutcome,
  ): void {
    for (const kind of kindsOf(BehaviorUtil.selectionBehavior(service))) {
      const tree = treeOf(kind, service);

      if (isReplaced) {
        tree?.clear();
      }
      for (const condition of listOf(conditions?.[kind])) {
        tree?.[isDeselect ? 'remove' : 'add'](condition);
      }
    }
  },

  /** The selected combinations of the kinds that the chart's behaviour selects. */
  getSelectionResult(service: InteractionService): { data: DataContext }[] {
    return kindsOf(BehaviorUtil.selectionBehavior(service)).flatMap(
      (kind) => treeOf(kind, service)?.getSelectionResult() ?? [],
    );
  },

  clearSelectionTrees(service: InteractionService): void {
    for (const tree of service.getStatus('selectionTrees')?.values() ?? []) {
      tree?.clear();
    }
  },
};

function kindsOf(behavior: string | undefined): SelectionKind[] {
  return KINDS_BY_BEHAVIOR.get(behavior) ?? [];
}

/** Empty under a behaviour that selects single points. */
function byKind(
  service: InteractionService,
  conditionsOf: (tree: SelectionTree) => SelectionCondition[],
): Conditions {
  return Object.fromEntries(
    kindsOf(BehaviorUtil.selectionBehavior(service)).map((kind) => {
      const tree = treeOf(kind, service);
      return [kind, tree ? conditionsOf(tree) : []];
    }),
  );
}

function listOf(conditions: SelectionConditions | null | undefined): readonly SelectionCondition[] {
  const given = conditions && 'or' in conditions ? conditions.or : conditions;
  return [given ?? []].flat() as SelectionCondition[];
}

/** Only charts whose behaviour keeps trees have any. */
function treeOf(kind: SelectionKind, service: InteractionService): SelectionTree | null {
  const [trees, model] = [service.getStatus('selectionTrees'), service.getDataModel()];

  if (model && trees?.has(kind) === false) {
    const levels = levelsOf(FEEDS[kind], model);
    trees.set(kind, levels.length > 0 ? new SelectionTree(levels) : null);
  }
  return trees?.get(kind) ?? null;
}

/** A dimension in several feeds is one level. A lone measure beside other levels tells nothing apart. */
function levelsOf(feeds: readonly string[], model: DataModel): Level[] {
  const valuesById = new Map<string, Set<unknown>>();

  for (const feed of feeds) {
    const { metaData = [], values = [] } = model.feed<DimensionResult>(feed) ?? {};

    for (const [index, { id, type }] of metaData.entries()) {
      if (type !== 'Measure') {
        const own = (values[index] ?? []).map((one) => DataUtils.getDimensionValue(one) ?? null);
        valuesById.set(id, new Set([...(valuesById.get(id) ?? []), ...own]));
      }
    }
  }
  return [...valuesById]
    .map(([id, values]) => ({ id, values: [...values] }))
    .filter(
      ({ id, values }) =>
        id !== Constants.BINDING.MEASURE_NAMES || values.length > 1 || valuesById.size === 1,
    );
}

export default SelectionTreeUtil;
