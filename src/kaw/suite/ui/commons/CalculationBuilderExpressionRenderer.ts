/*
 * Writes the row with delimiters and tiles alternating, a delimiter at either end, so that a tile
 * can later be added or removed together with the delimiter after it.
 */
import type { RendererInterface } from '../../../ui/core/rendering/RendererInterface.ts';
import type { CalculationBuilderExpression } from './CalculationBuilderExpression.ts';

const CalculationBuilderExpressionRenderer = {
  apiVersion: 2,

  render(rm: RendererInterface, strip: CalculationBuilderExpression): void {
    rm.openStart('div', strip).class('kawCalculationBuilderExpression').attr('dir', 'ltr');
    rm.class(strip._isReadOnly() ? 'kawCalculationBuilderExpressionReadOnly' : '').openEnd();
    // the selected tiles move in here
    rm.openStart('div', strip.getId('selected')).class('kawCalculationBuilderSelected').openEnd();
    rm.close('div');

    strip._renderDelimiter(rm, 0);
    strip.getItems().forEach((item, index) => {
      item._render(rm);
      strip._renderDelimiter(rm, index + 1);
    });
    // Stands after the last delimiter, where _addTiles puts new tiles in front of it.
    if (!strip._isReadOnly()) {
      strip._getNewItem()._render(rm);
    }
    rm.close('div');
  },
};
export default CalculationBuilderExpressionRenderer;
