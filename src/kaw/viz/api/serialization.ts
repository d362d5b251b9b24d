import type { ChartDocument } from '../migrate/ChartDocument.ts';
import FeedingMap from '../migrate/FeedingMap.ts';
import MigrationTool from '../migrate/MigrationTool.ts';
import classicEngine from './classicEngine.ts';

/** `kaw.viz.api.serialization`: brings what earlier versions have saved up to date. */
const serialization = {
  /** Answers a copy, which shares the document's data and container. */
  migrate<Document extends ChartDocument | null | undefined>(document: Document): Document {
    const classic = classicEngine.for(document);
    return classic ? classic.migrate(document) : MigrationTool.migrate(document);
  },

  /** The present id of an old feed; null where there is none. */
  feedsIdToBindingId(chartType?: string | null, feedId?: string | null): string | null {
    if (!chartType || !feedId || !FeedingMap.isSupportedChart(chartType)) {
      return null;
    }
    const map = FeedingMap.getFeedingMap();
    return (Object.hasOwn(map, feedId) && map[feedId]) || null;
  },
};

export default serialization;
