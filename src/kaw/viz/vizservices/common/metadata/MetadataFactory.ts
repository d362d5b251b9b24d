import Viz from '../../../api/metadata/Viz.ts';
import { InfoMetadata } from './InfoMetadata.ts';
import type { MetadataBase } from './MetadataBase.ts';
import { VizMetadata } from './VizMetadata.ts';

const described = new Map<string, MetadataBase | null>();

/** The descriptions of the chart types of both engines. */
const MetadataFactory = {
  /** The first answer for a type stands, null too. */
  get(chartType: string): MetadataBase | null {
    if (!described.has(chartType)) {
      described.set(chartType, describeInfo(chartType) ?? describeClassic(chartType) ?? null);
    }
    return described.get(chartType) ?? null;
  },

  /** Throws for a type that neither engine knows. */
  require(chartType: string): MetadataBase {
    const description = MetadataFactory.get(chartType);
    if (!description) {
      throw new Error(`There is no chart type "${chartType}".`);
    }
    return description;
  },

  /** Lets the types be looked up again that no engine knew. Another engine has brought its own. */
  forgetUnknown(): void {
    for (const [chartType, description] of described) {
      if (!description) {
        described.delete(chartType);
      }
    }
  },
};

export default MetadataFactory;

function describeInfo(chartType: string): InfoMetadata | undefined {
  try {
    const record = Viz.get(chartType);
    return record?.type ? new InfoMetadata(record) : undefined;
  } catch {
    return undefined;
  }
}

function describeClassic(chartType: string): VizMetadata | undefined {
  const manifest = VizMetadata.manifestOf(chartType);
  return manifest && new VizMetadata(manifest);
}
