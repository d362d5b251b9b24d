/**
 * The parts of a chart that handlers ask for, by their paths. Whoever makes a part of a built-in chart
 * adds it here.
 */
// biome-ignore lint/suspicious/noEmptyInterface: the charts fill it
export interface ChartModules {}
