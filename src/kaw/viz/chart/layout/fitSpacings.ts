import NumberUtils from '../../framework/common/util/NumberUtils.ts';
import type { Interval, LayerBands, Spacings } from '../components/contracts.ts';
import BuildLayerUtil from '../components/util/BuildLayerUtil.ts';

/**
 * The thickness that a component takes of the available one. A step that does not fit is left out and
 * later ones are still tried; flexible layers of labels share what there is.
 */
function fitSpacings(available: number, spacings: Spacings | undefined): number {
  if (!spacings) {
    return 0;
  }
  if (areLayers(spacings)) {
    return BuildLayerUtil.flexibleLayoutLayers(spacings, true, available);
  }

  const room = NumberUtils.round(available);
  return spacings.reduce((sum, { interval, type }) => {
    const grown = NumberUtils.round(sum + interval);
    if (grown <= room) {
      return grown;
    }
    return type === 'range' ? room : sum;
  }, 0);
}

function areLayers(spacings: Interval[] | LayerBands[]): spacings is LayerBands[] {
  return spacings.length > 0 && 'niceLayerBand' in spacings[0];
}

export default fitSpacings;
