/**
 * Values by id for the classic engine, such as how many data points a chart type draws on a canvas. An
 * application may set them before that engine is loaded.
 */
const classicConfigs: Record<string, unknown> = Object.create(null);

export default classicConfigs;
