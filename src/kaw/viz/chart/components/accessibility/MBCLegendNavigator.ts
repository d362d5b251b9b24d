import ColorLegendNavigator from './ColorLegendNavigator.ts';

/** The ranges of a measure's colours are walked as any legend's items are. */
export class MBCLegendNavigator extends ColorLegendNavigator {}

export default MBCLegendNavigator;
