import TimeYPlotArea from './TimeYPlotArea.ts';
import withDualAxes from './withDualAxes.ts';

/** A plot area with a time axis and two value axes. */
export class TimeYYPlotArea extends withDualAxes(TimeYPlotArea) {}

export default TimeYYPlotArea;
