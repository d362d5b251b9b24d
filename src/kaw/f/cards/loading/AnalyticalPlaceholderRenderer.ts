/*
 * Draws a single shimmering block as the content of the placeholder. The class name and
 * renderContent replace members spread from the base renderer, so they have to stand after the
 * spread.
 */
import type { RendererInterface } from '../../../ui/core/rendering/RendererInterface.ts';
import type { AnalyticalPlaceholder } from './AnalyticalPlaceholder.ts';
import blocks from './blocks.ts';
import PlaceholderBaseRenderer from './PlaceholderBaseRenderer.ts';

const AnalyticalPlaceholderRenderer = {
  ...PlaceholderBaseRenderer,
  CSS_CLASS_PLACEHOLDER: 'kawFCardContentAnalyticalPlaceholder',

  /** One block, which the theme shapes after the type of chart. */
  renderContent(placeholder: AnalyticalPlaceholder, rm: RendererInterface): void {
    blocks.start(rm, 'kawFCardAnalyticalPlaceholderChart', blocks.SHIMMER);
    // Lower case makes 'Donut' and 'donut' the same value for selectors. The tag is still open
    // here, so attributes and styles must come before openEnd.
    rm.attr('data-chart-type', placeholder.getChartType().toLowerCase());
    rm.style('min-height', placeholder.getMinHeight()).openEnd().close('div');
  },
};

export default AnalyticalPlaceholderRenderer;
