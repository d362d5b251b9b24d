import AutoFeedingUtils from '../../../common/feeds/AutoFeedingUtils.ts';
import FeedItemType from '../../../common/feeds/FeedItemType.ts';
import FeedUtils from '../../../common/feeds/FeedUtils.ts';
import type { ChartFeedDefinition } from '../../../common/feeds/feedDefinitions.ts';
import ChartTypeUtil from '../../../common/utils/ChartTypeUtil.ts';
import type { Area, Zone } from '../PropertyZone.ts';
import type { ViewSize } from './ViewLayers.ts';

const { MultiplierFeedingName, RowsFeedingName, ColumnsFeedingName } = FeedUtils;

/** How thick the strips for rows and columns are, in pixels. */
const PADDING = 24;

const multiplier: ChartFeedDefinition = {
  id: MultiplierFeedingName,
  name: 'ChartView Multiplier',
  type: FeedItemType.DIMENSION,
  min: 1,
  max: 1,
  aaIndex: 1,
  acceptMND: 0,
};

/**
 * Where fields can be dropped onto a chart. One that can repeat has strips along its top and its left
 * side, and a dimension that is dropped there makes it do so.
 */
const feedingZones = {
  PADDING,

  complete(zones: readonly Zone[], type: string, size: ViewSize, enableTrellis: boolean): Zone[] {
    const withLabel = (zone: Zone) => label(zone, type);
    if (!ChartTypeUtil.supportMultiChart(type)) {
      return zones.map(withLabel);
    }
    const isMultiple = ChartTypeUtil.isMultipleChart(type);
    const own = isMultiple
      ? zones.filter(({ name }) => name === 'mainPlot' || name === 'legend')
      : zones;
    if (!enableTrellis) {
      return own.map(withLabel);
    }
    const trellis = isMultiple
      ? zones.find(({ name }) => name === MultiplierFeedingName)
      : undefined;
    const { width, height } = size;
    const strip = (name: string, index: number, area: Area): Zone => {
      const drawn = trellis?.bound[index];
      return drawn && !isEmpty(drawn)
        ? { name, bound: [drawn], feedDef: trellis.feedDef }
        : { name, bound: [area], feedDef: [multiplier] };
    };

    return [
      ...own,
      strip(ColumnsFeedingName, 0, areaOf(PADDING, 0, width - PADDING, PADDING)),
      strip(RowsFeedingName, 1, areaOf(0, PADDING, PADDING, height - PADDING)),
    ].map(withLabel);
  },
};

function areaOf(left: number, top: number, right: number, bottom: number): Area {
  return [
    [left, top],
    [right, top],
    [right, bottom],
    [left, bottom],
  ];
}

function isEmpty([start, , end]: Area): boolean {
  return end[0] - start[0] < 1 || end[1] - start[1] < 1;
}

/** The feeds, by the names of their shelves; in a narrow zone they run upwards. */
function label(zone: Zone, type: string): Zone {
  const [start, , end] = zone.bound[0] ?? areaOf(0, 0, 0, 0);
  const names = (zone.feedDef ?? []).map(({ id, name }) =>
    id === MultiplierFeedingName
      ? trellisNameOf(zone.name)
      : (AutoFeedingUtils.captionOf(id, type) ?? name),
  );
  return {
    ...zone,
    text: names.join(' / '),
    rotate: end[1] - start[1] > 2 * (end[0] - start[0]),
  };
}

function trellisNameOf(zoneName: string): string {
  const { row, column } = FeedUtils.trillisFeeds;
  return zoneName === RowsFeedingName ? row.name : column.name;
}

export default feedingZones;
