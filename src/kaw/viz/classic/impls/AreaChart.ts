import type { ManifestBundle } from '../manifests/types.ts';
import Common from './Common.ts';

/** A bundle with lists of its own, which hold the same manifests. */
function AreaChart(bundle: ManifestBundle): ManifestBundle {
  return Common(bundle);
}

export default AreaChart;
