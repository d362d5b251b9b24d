/** The standard template: how charts look where no theme says otherwise. */
import merge from '../../../../../base/util/merge.ts';
import registerLazyTemplate from '../../../../framework/common/template/registerLazyTemplate.ts';
import TemplateManager from '../../../../framework/common/template/TemplateManager.ts';
import EngineConstants from '../../../../framework/common/util/Constants.ts';
import type { PropertyTree, ScaleDefinition } from '../../../../framework/core/options.ts';
import Constants from '../../../../zt5/controls/common/utils/Constants.ts';

const AXIS_COLOR = '#7d8995';
const GRIDLINE_COLOR = '#e1e5ea';
const PRIMARY_PALETTE = ['#2f6fa8', '#6ba6dc', '#1c4770', '#a9c8e4'];
const SECONDARY_PALETTE = ['#c46a16', '#e8a259', '#85450b', '#f3cda4'];

const axis = { color: AXIS_COLOR, title: { visible: true } };
const valueAxis = { ...axis, axisLine: { visible: false }, axisTick: { visible: false } };
/** Without a colour of its own, each of two value axes takes that of its series. */
const dualAxis = { title: { applyAxislineColor: true } };
const general = { plotArea: { gridline: { visible: true, color: GRIDLINE_COLOR } } };
const time = { plotArea: { window: { start: 'firstDataPoint' } }, timeAxis: axis };
const bubbles = { sizeLegend: { title: { visible: true } } };
const timeOfBubbles = {
  color: AXIS_COLOR,
  gridline: { color: GRIDLINE_COLOR },
  title: {
    visible: true,
    style: { color: '#333', fontSize: '12px', fontWeight: 'regular', letterSpacing: '0.5' },
  },
};

/** The first row that matches a chart id gives its properties; the later record wins. */
const PROPERTIES: [RegExp, ...PropertyTree[]][] = [
  [/timeseries_(scatter|bubble)/, bubbles, { valueAxis, timeAxis: timeOfBubbles }],
  [
    /scatter|bubble/,
    bubbles,
    { valueAxis: { ...axis, axisLine: { visible: true } }, valueAxis2: valueAxis },
  ],
  [/dual_timeseries/, time, { valueAxis: dualAxis, valueAxis2: dualAxis }],
  [/dual/, { categoryAxis: axis, valueAxis: dualAxis, valueAxis2: dualAxis }],
  [/timeseries/, time, { valueAxis }],
  [/pie|donut|treemap/],
  [/./, { categoryAxis: axis, valueAxis }],
];

const SCALES: [RegExp, ScaleDefinition][] = [
  [/dual/, { feed: 'color', palette: [PRIMARY_PALETTE, SECONDARY_PALETTE] }],
  [
    /heatmap|treemap/,
    {
      feed: 'color',
      type: 'quantize',
      nullColor: '#bac1c4',
      palette: ['#84caec', '#5cbae5', '#27a3dd', '#1b7eac', '#156489'],
      numOfSegments: 5,
    },
  ],
  // the colours of these have a meaning each
  [
    /^(?!.*(bullet|waterfall))/,
    { feed: 'color', palette: EngineConstants.COLOR.KAWColorSingleAxis },
  ],
];

/** It is also "default", which charts take that name no template. An id that is taken stays as it is. */
function registerStandardTemplates(): void {
  for (const id of ['standard_norva', 'default'].filter(
    (name) => !TemplateManager.isLoaded(name),
  )) {
    registerLazyTemplate({ id, name: 'Standard' }, Constants.CORE_CHART_TYPES, settingsOf);
  }
}

export default registerStandardTemplates;

function settingsOf(chartId: string) {
  const [, ...trees] = PROPERTIES.find(([pattern]) => pattern.test(chartId))!;
  const [, scale] = SCALES.find(([pattern]) => pattern.test(chartId)) ?? [];

  return { properties: merge({}, general, ...trees), scales: scale && [merge({}, scale)] };
}
