/*
 * Default configuration of the switch bar: a fixed table of text keys and chart types, which
 * instance() turns into named groups. The order of the table carries through parseGroups to the
 * screen, and the first type of a group gives its button the icon while none is selected.
 */
import type { ConfigProvider } from '../common/config/GlobalConfig.ts';
import ChartConst from '../common/constants/ChartConst.ts';
import LangManager from '../common/managers/LangManager.ts';

const C = ChartConst;

/**
 * A type belongs in one group only: parseGroups keeps its first place and skips repeats.
 */
const GROUPS: readonly (readonly [key: string, types: readonly string[]])[] = [
  [
    'VIZ_SWITCHBAR_BAR_COLUMN_CHARTS',
    [
      C.TYPE_BAR,
      C.TYPE_COLUMN,
      C.TYPE_STACKED_BAR,
      C.TYPE_STACKED_COLUMN,
      C.TYPE_DUAL_BAR,
      C.TYPE_DUAL_COLUMN,
      C.TYPE_3D_COLUMN,
    ],
  ],
  [
    'VIZ_SWITCHBAR_LINE_CHARTS',
    [C.TYPE_LINE, C.TYPE_AREA, C.TYPE_COMBINATION, C.TYPE_DUAL_LINE, C.TYPE_DUAL_COMBINATION],
  ],
  ['VIZ_SWITCHBAR_PIE_CHARTS', [C.TYPE_PIE, C.TYPE_DONUT, C.TYPE_PIE_WITH_DEPTH]],
  ['VIZ_SWITCHBAR_GEO_CHARTS', [C.TYPE_GEO_BUBBLE, C.TYPE_GEO_CHOROPLETH, C.TYPE_GEO_PIE]],
  ['VIZ_SWITCHBAR_SCATTER_CHARTS', [C.TYPE_SCATTER, C.TYPE_BUBBLE, C.TYPE_SCATTER_MATRIX]],
  ['VIZ_SWITCHBAR_MAP_CHARTS', [C.TYPE_HEATMAP, C.TYPE_TREEMAP]],
  ['VIZ_SWITCHBAR_TABLES', [C.TYPE_TABLE]],
  ['VIZ_SWITCHBAR_NUMBER_CHARTS', [C.TYPE_NUMBER]],
  [
    'VIZ_SWITCHBAR_OTHER_CHARTS',
    [
      C.TYPE_BOXPLOT,
      C.TYPE_FUNNEL,
      C.TYPE_NETWORK,
      C.TYPE_PC,
      C.TYPE_RADAR,
      C.TYPE_TAG_CLOUD,
      C.TYPE_TREE,
      C.TYPE_WATERFALL,
    ],
  ],
];

const SwitchBarConfig: ConfigProvider = {
  // Each call builds new objects and looks up the captions at that moment.
  instance: () => ({
    visible: true,
    defaultVizType: ChartConst.TYPE_BAR,
    groups: GROUPS.map(([key, types]) => ({
      name: LangManager.get(key),
      types: types.map((id) => ({ id })),
    })),
  }),
};

export default SwitchBarConfig;
