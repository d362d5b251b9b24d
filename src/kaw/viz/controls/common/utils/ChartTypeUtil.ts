import type CrosstableDataset from '../../../api/data/CrosstableDataset.ts';
import type { ChartData } from '../chartContents.ts';
import ChartConst from '../constants/ChartConst.ts';
import DatasetType from '../constants/DatasetType.ts';
import axesOfType from './axesOfType.ts';
import chartManifest from './chartManifest.ts';
import chartTypeTables, { type TypeObject, type VariantEntry } from './chartTypeTables.ts';
import InfoChartIds from './InfoChartIds.ts';
import TrellisUtils from './TrellisUtils.ts';

type Type = string | null | undefined;

const TABLES: readonly Type[] = [ChartConst.TYPE_TABLE, ChartConst.TYPE_CROSSTAB];

/** They draw in ways that have no scale to hold still from member to member, or no engine to play them. */
const NOT_PLAYED: readonly Type[] = [
  ...TABLES,
  ChartConst.TYPE_GEO_MAP,
  ChartConst.TYPE_GEO_BUBBLE,
  ChartConst.TYPE_GEO_CHOROPLETH,
  ChartConst.TYPE_GEO_PIE,
  ChartConst.TYPE_NETWORK,
  ChartConst.TYPE_TREE,
  ChartConst.TYPE_NUMBER,
];

/** Tells chart types apart, and goes from one to its variants. */
const ChartTypeUtil = {
  ...axesOfType,
  isMultipleChart: TrellisUtils.isMultipleChart,
  supportMultiChart: TrellisUtils.supportMultiChart,
  toSingleChartType: TrellisUtils.toSingleChartType,
  toMultiChartType: TrellisUtils.toMultiChartType,

  toVizProperties: (type: string): VariantEntry =>
    chartTypeTables.ZARN_TYPE_MAPPING().get(type) ?? { vizType: type },

  getDirection: (type: Type): string | undefined => variantOf(type)?.vizDirection,
  getStacking: (type: Type): string | undefined => variantOf(type)?.vizStacking,

  /** Whether the categories run downwards. */
  isLying: (type: Type): boolean =>
    ChartTypeUtil.getDirection(type) === 'horizontal' || /bar$|\/horizontal_/.test(type ?? ''),

  /** The chart that draws the type, under which it is also listed. */
  getVizType<T extends Type>(type: T): T {
    return (variantOf(type)?.vizType ?? TrellisUtils.toSingleChartType(type)) as T;
  },

  /** The first variant of the type that has both, as far as it can have them. */
  fromVizProperties(type: string, direction?: string, stacking?: string): string {
    if (!direction && !stacking) {
      return type;
    }
    const { vizType } = ChartTypeUtil.toVizProperties(type);
    const fits = (wanted?: string, present?: string) => !wanted || !present || wanted === present;

    for (const [id, entry] of chartTypeTables.ZARN_TYPE_MAPPING()) {
      if (
        entry.vizType === vizType &&
        fits(direction, entry.vizDirection) &&
        fits(stacking, entry.vizStacking)
      ) {
        return id;
      }
    }
    return type;
  },

  changeDirection(type: string, direction: string): string {
    const current = ChartTypeUtil.getDirection(type);
    return !current || current === direction
      ? type
      : variantLike(
          type,
          TrellisUtils.toSingleChartType(type),
          direction,
          ChartTypeUtil.getStacking(type),
        );
  },

  changeStacking(type: string, stacking: string): string {
    const current = ChartTypeUtil.getStacking(type);
    return !current || current === stacking
      ? type
      : variantLike(
          type,
          TrellisUtils.toSingleChartType(type),
          ChartTypeUtil.getDirection(type),
          stacking,
        );
  },

  /** What the user gets who picks another type: one that lies, stacks and repeats as the present does. */
  getType(current: Type, picked: string): string {
    return current
      ? variantLike(
          current,
          picked,
          ChartTypeUtil.getDirection(current),
          ChartTypeUtil.getStacking(current),
        )
      : picked;
  },

  /** Applies the two settings, and takes them out of the record. */
  updateType(type: string, settings: { direction?: string; stacking?: string }): string {
    let result = type;
    if (settings.direction) {
      result = ChartTypeUtil.changeDirection(result, settings.direction);
      settings.direction = undefined;
    }
    if (settings.stacking) {
      result = ChartTypeUtil.changeStacking(result, settings.stacking);
      settings.stacking = undefined;
    }
    return result;
  },

  /** Only types that pickers offer have one. */
  getVizTypeObject: (type: Type): TypeObject | undefined =>
    chartTypeTables.VIZ_TYPE_MAPPING().get(type ?? ''),

  /** Whether there is nothing to draw. Only cross tables tell. */
  isEmptyData(type: Type, dataset?: ChartData | null): boolean {
    if (ChartTypeUtil.getDatasetType(type) !== DatasetType.CrosstableDataset) {
      return false;
    }
    const { analysisAxis, measureValuesGroup } =
      (dataset as CrosstableDataset | null)?.data() ?? {};
    return !analysisAxis?.length && !measureValuesGroup?.length;
  },

  isTable: (type: Type): boolean => TABLES.includes(type),
  /** The feeds of a map are a list for each of its layers. */
  isGeo: (type: Type): boolean => type === ChartConst.TYPE_GEO_MAP,
  isBuildInType: (type: Type): boolean => !!chartManifest(type)?.isBuiltIn,

  supportTitle: (type: Type): boolean =>
    !!type && !ChartTypeUtil.isTable(type) && !ChartTypeUtil.isGeo(type),

  /** Whether the chart can be played through the members of a dimension. */
  supportAnimation: (type: Type): boolean =>
    !!type &&
    !InfoChartIds.isInfoChart(type) &&
    !NOT_PLAYED.includes(TrellisUtils.toSingleChartType(type)),

  /** The key of the type's own settings in the configuration of charts. */
  getChartId: (type: Type): Type => TrellisUtils.toSingleChartType(type),

  getDatasetType(type: Type): string {
    if (ChartTypeUtil.isTable(type)) {
      return DatasetType.RawDataset;
    }
    return InfoChartIds.isInfoChart(type) || ChartTypeUtil.isGeo(type)
      ? DatasetType.FlatTableDataset
      : DatasetType.CrosstableDataset;
  },
};

function variantOf(type: Type): VariantEntry | undefined {
  return chartTypeTables.ZARN_TYPE_MAPPING().get(TrellisUtils.toSingleChartType(type) ?? '');
}

/** The variant of a type, which repeats if the model does. */
function variantLike(
  model: string,
  type: string,
  direction: string | undefined,
  stacking: string | undefined,
): string {
  const variant = ChartTypeUtil.fromVizProperties(type, direction, stacking);
  return TrellisUtils.isMultipleChart(model) ? TrellisUtils.toMultiChartType(variant) : variant;
}

export default ChartTypeUtil;
