import Viz from '../../../classic/api/manifest/Viz.ts';
import type { ChartType } from '../../../classic/manifests/Viz.ts';
import InfoChartIds from './InfoChartIds.ts';

/** What the classic engine knows of a chart type. An info chart has the feeds of its classic twin. */
function chartManifest(type: string | null | undefined): ChartType | undefined {
  return type ? Viz.get(InfoChartIds.getVizType(type) ?? type)[0] : undefined;
}

export default chartManifest;
