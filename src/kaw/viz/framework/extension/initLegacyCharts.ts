import ObjectPath from '../../../base/util/ObjectPath.ts';
import type { ServiceMetadata } from '../../../bi/framework/types.ts';
import ExtensionVersions from './ExtensionVersions.ts';

/** A chart type in the older form: a list of definitions, or of records whose `init` gives one. */
export interface LegacyService {
  viz: { init?(): unknown }[];
}

const LAST_CLASSIC_VERSION = '5.14.*';
const FLOW = 'kaw.viz.extapi.Flow';

/**
 * Hands each definition of the service to `take`. One that was built for the classic engine finds that
 * engine's flow interface under the public name meanwhile, where that engine is loaded.
 */
function initLegacyCharts(
  { viz }: LegacyService,
  metadata: ServiceMetadata,
  registersClassicCharts: boolean,
  take: (definition: unknown) => void,
): void {
  const classic = ObjectPath.get('__kaw_v2');
  const isClassic = classic && ExtensionVersions.checkVersionTo(metadata, LAST_CLASSIC_VERSION);

  try {
    if (isClassic) {
      ObjectPath.set(FLOW, classic.extapi.Flow);
    }
    if (isClassic && registersClassicCharts) {
      classic.api.manifest.Viz.get();
    }
    for (const entry of viz) {
      take(entry.init ? entry.init() : entry);
    }
  } finally {
    if (isClassic) {
      ObjectPath.set(FLOW, ObjectPath.get('__kaw_v3.extapi.Flow'));
    }
  }
}

export default initLegacyCharts;
