/**
 * Holds the possible texts of chart settings as plain data, with no logic. Lists that several
 * entries need stand first as constants, and the entries refer to the same array, so a change to
 * one constant reaches each entry that uses it. `as const` makes the texts literal types and the
 * arrays readonly for the compiler, but freezes nothing at run time.
 */
const ORIENTATION = ['horizontal', 'vertical'] as const;
const EFFECT = ['normal', 'glossy'] as const;
/**
 * Shared by `Area_mode` and `StackedVerticalBar_mode`, so a further mode would be listed for both.
 */
const MODE = ['comparison', 'percentage'] as const;
/**
 * Serves both `Legend_layout_position` and the nested `legend.Common_position`, which therefore
 * list the same four sides. `Datalabel_outsidePosition` has its own list, with 'up' and 'down' in
 * place of 'top' and 'bottom'.
 */
const SIDE = ['top', 'bottom', 'left', 'right'] as const;
// biome-ignore format: one line reads better
const SHAPE = [
  'circle', 'square', 'diamond', 'triangleUp', 'triangleDown', 'triangleLeft', 'triangleRight',
  'cross', 'intersection',
] as const;

/**
 * What the settings of the legacy chart controls can be, under `kaw.viz.zt5.types`: each enumeration is
 * named after the type and the property that it is for.
 */
const propertyTypes = {
  Area_orientation: ORIENTATION,
  Area_drawingEffect: EFFECT,
  Area_mode: MODE,
  Area_marker_shape: SHAPE,
  Axis_gridline_type: ['line', 'dotted', 'incised'],
  Axis_label_unitFormatType: ['FinancialUnits', 'MetricUnits'],
  Background_drawingEffect: EFFECT,
  Background_direction: ORIENTATION,
  Bar_orientation: ORIENTATION,
  Bar_drawingEffect: EFFECT,
  Bullet_orientation: ORIENTATION,
  Bullet_drawingEffect: EFFECT,
  Combination_orientation: ORIENTATION,
  Combination_drawingEffect: EFFECT,
  Datalabel_outsidePosition: ['up', 'down', 'left', 'right'],
  Datalabel_paintingMode: ['rectCoordinate', 'polarCoordinate'],
  Datalabel_position: ['inside', 'outside'],
  Datalabel_orientation: ORIENTATION,
  Legend_layout_position: SIDE,
  Line_orientation: ORIENTATION,
  Line_drawingEffect: EFFECT,
  Line_marker_shape: SHAPE,
  Pie_valign: ['top', 'center'],
  Pie_drawingEffect: EFFECT,
  Scatter_drawingEffect: EFFECT,
  StackedVerticalBar_orientation: ORIENTATION,
  StackedVerticalBar_drawingEffect: EFFECT,
  StackedVerticalBar_mode: MODE,
  Title_alignment: ['left', 'center', 'right'],
  Tooltip_drawingEffect: EFFECT,
  VerticalBar_orientation: ORIENTATION,
  VerticalBar_drawingEffect: EFFECT,
  controller: {
    Interaction_pan_orientation: ['horizontal', 'vertical', 'both'],
    Interaction_selectability_mode: ['single', 'multiple', 'inclusive', 'exclusive', 'none'],
  },
  legend: {
    Common_position: SIDE,
    Common_type: [
      'ColorLegend',
      'BubbleColorLegend',
      'SizeColorLegend',
      'MeasureBasedColoringLegend',
    ],
    Common_alignment: ['start', 'middle', 'end'],
    Common_drawingEffect: EFFECT,
  },
} as const;

export default propertyTypes;
