/*
 * Lays out a calculation builder from top to bottom: its toolbar, then the text input with an
 * optional toolbar of its own, then the expression. The builder decides which of the last two are
 * present.
 */
import type { RendererInterface } from '../../../ui/core/rendering/RendererInterface.ts';
import type { CalculationBuilder } from './CalculationBuilder.ts';

const CalculationBuilderRenderer = {
  apiVersion: 2,

  render(rm: RendererInterface, builder: CalculationBuilder): void {
    rm.openStart('div', builder).class('kawCalculationBuilder').openEnd();
    rm.renderControl(builder._toolbar.control);

    if (builder._isInputVisible()) {
      rm.openStart('div', builder.getId('inputArea')).class(
        'kawCalculationBuilderInputOuterWrapper',
      );
      // A hidden input is still rendered, so it can be shown by changing the style alone.
      rm.style('display', builder._bShowInput ? '' : 'none').openEnd();
      const toolbar = builder.getAggregation('_inputToolbar');
      if (toolbar) {
        rm.openStart('div', builder.getId('inputToolbarArea'));
        rm.class('kawCalculationBuilderInputToolbarWrapper').openEnd();
        rm.renderControl(toolbar).close('div');
      }
      rm.renderControl(builder._getInput()).close('div');
    } else {
      // The part left out is still handed over, so that its earlier output gets cleaned up.
      rm.cleanupControlWithoutRendering(builder._getInput());
    }
    if (builder._isExpressionVisible()) {
      rm.renderControl(builder._getExpression());
    } else {
      rm.cleanupControlWithoutRendering(builder._getExpression());
    }
    rm.close('div');
  },
};
export default CalculationBuilderRenderer;
