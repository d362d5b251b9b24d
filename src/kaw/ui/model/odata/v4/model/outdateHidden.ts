/**
 * What is below the path has become other data. Lists that show the parts of another entity by now, or of none, read these
 * anew when they come back to them.
 */
import type { ODataModel } from '../ODataModel.ts';

function outdateHidden(model: ODataModel, path: string): void {
  for (const binding of model.getAllBindings()) {
    for (const [, cache] of binding.getCachesBelow(path.slice(1))) {
      cache.$isOutdated ||= cache !== binding.oCache;
    }
  }
}
export default outdateHidden;
