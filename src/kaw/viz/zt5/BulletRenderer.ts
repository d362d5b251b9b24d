/*
 * Hands on the common BaseChartRenderer as it is, under this module's path.
 */
import BaseChartRenderer from './core/BaseChartRenderer.ts';

export default BaseChartRenderer;
