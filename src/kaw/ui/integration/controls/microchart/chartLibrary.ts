/** The library that draws micro charts. It is no part of the runtime: an app may bring it. */
import requireModule from '../../../../base/util/requireModule.ts';
import type { Control } from '../../../core/Control.ts';
import { Lib } from '../../../core/Lib.ts';

const LIBRARY = 'kaw.suite.ui.microchart';
const CLASS_NAMES = [
  'BulletMicroChart',
  'BulletMicroChartData',
  'StackedBarMicroChart',
  'StackedBarMicroChartBar',
  'HarveyBallMicroChart',
  'HarveyBallMicroChartItem',
  'LineMicroChart',
  'LineMicroChartLine',
  'LineMicroChartPoint',
  'RadialMicroChart',
  'ColumnMicroChart',
  'ColumnMicroChartData',
  'ColumnMicroChartLabel',
] as const;

type ClassName = (typeof CLASS_NAMES)[number];
type ChartClass = new (settings: object) => Control;

export interface StackedBarChart extends Control {
  /** One entry for each bar. A colour is a value colour, the name of a theme parameter, or one of CSS. */
  _calculateChartData(): { color?: string | null }[];
}

/** Of the last load that has succeeded. */
let classes: ChartClass[] = [];

const chartLibrary = {
  async load(): Promise<void> {
    await Lib.load(LIBRARY).catch(() =>
      Promise.reject('The usage of Microcharts is not available with this distribution.'),
    );
    const folder = LIBRARY.replaceAll('.', '/');
    classes = await Promise.all(
      CLASS_NAMES.map((name) => requireModule<ChartClass>(`${folder}/${name}`)),
    );
  },

  create(name: ClassName, settings: object): Control {
    return new classes[CLASS_NAMES.indexOf(name)](settings);
  },
};

export default chartLibrary;
