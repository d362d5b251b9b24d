import type { ChartPart } from './declareChart.ts';

const frame: ChartPart[] = [
  'general',
  'interaction',
  'title',
  'legendGroup',
  'legend',
  'toolTip',
  'xyContainer',
  'dataLabel',
];

/** The parts that several charts have, in the order of their declaration. */
const chartParts: Record<'standing' | 'lying' | 'basic' | 'bubbles' | 'round', ChartPart[]> = {
  /** Categories stand below the plot, */
  standing: [...frame, 'yAxis', 'xAxis', 'background', 'plotArea'],
  /** or beside it. */
  lying: [...frame, 'xAxis', 'yAxis', 'background', 'plotArea'],
  /** What further charts begin with. */
  basic: ['general', 'title', 'legendGroup', 'legend', 'xyContainer', 'dataLabel'],
  bubbles: [
    'general',
    'title',
    'legendGroup',
    'legend',
    'sizeLegend',
    'xyContainer',
    'dataLabel',
    'xAxis',
    'yAxis',
    'background',
    'plotArea',
    'toolTip',
    'interaction',
  ],
  round: [
    'general',
    'title',
    'legendGroup',
    'legend',
    'xyContainer',
    'plotArea',
    'dataLabel',
    'interaction',
    'toolTip',
    'dataTransform',
  ],
};

export default chartParts;
