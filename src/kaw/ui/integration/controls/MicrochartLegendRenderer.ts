/*
 * Draws one entry per bar colour, each a coloured box followed by the title with the same index.
 * The legend must have started its colour lookup before this runs.
 */
import library from '../../../m/library.ts';
import type { RendererInterface } from '../../core/rendering/RendererInterface.ts';
import type { MicrochartLegend } from './MicrochartLegend.ts';

const MicrochartLegendRenderer = {
  apiVersion: 2,

  render(rm: RendererInterface, legend: MicrochartLegend): void {
    const titles = legend.getAggregation('_titles') ?? [];

    rm.openStart('div', legend).class('kawUiIntMicrochartLegend').openEnd();
    for (const [index, color] of legend._getBarColors().entries()) {
      rm.openStart('div').class('kawUiIntMicrochartLegendItem').openEnd();
      rm.openStart('div');
      // Semantic value colours become a CSS class; other colours are written inline, as the
      // looked-up theme value or, failing that, as given.
      if (Object.hasOwn(library.ValueColor, color)) {
        rm.class(`kawUiIntMicrochartLegendItem${color}`);
      } else {
        rm.style('background', legend._mLegendColors.get(color) ?? color);
      }
      rm.openEnd().close('div');
      rm.renderControl(titles[index]).close('div');
    }
    rm.close('div');
  },
};

export default MicrochartLegendRenderer;
