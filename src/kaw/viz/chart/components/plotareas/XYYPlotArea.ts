import withDualAxes from './withDualAxes.ts';
import XYPlotArea from './XYPlotArea.ts';

/** A plot area with categories and two value axes. */
export class XYYPlotArea extends withDualAxes(XYPlotArea) {}

export default XYYPlotArea;
