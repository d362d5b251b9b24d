/*
 * Paints the nets of a radar chart to follow the selection of their markers. Markers are first
 * counted per net, by finding the net in their group that has the same series index; the count
 * then decides about selecting, while a single marker is enough for deselecting. Clearing skips
 * the count and goes over the nets of the whole chart. No state is kept between calls.
 */
import Constants from '../../../../framework/common/util/Constants.ts';
import DataGraphics from '../../../../framework/common/util/DataGraphics.ts';
import type InteractionService from '../../../../framework/interaction/InteractionService.ts';
import type { NodeData } from '../../../components/plots/types.ts';
import Paint, { type Look, type PointState } from '../Paint.ts';

interface NetData {
  seriesIndex: number;
  pointSum: number;
  visibility: string;
}

const { DATAPOINT_GROUP, RADAR_NET, RADAR_NET_SELECTED } = Constants.CSS.CLASS;

/** The net of a radar's series is selected while all its points are. */
const RadarNets = {
  /** The markers are the whole selection. */
  select(service: InteractionService, markers: readonly Element[]): void {
    for (const [net, count] of countByNet(markers)) {
      // With a pointSum of 5, five markers select the net, while four leave it as it was painted
      // before. The match is exact, so the markers must be distinct: one listed twice would count
      // twice.
      if (count === DataGraphics.getData<NetData>(net)?.pointSum) {
        paint(service, net, 'selected');
      }
    }
  },

  /** The markers leave a selection that goes on. */
  deselect(service: InteractionService, markers: readonly Element[]): void {
    for (const net of countByNet(markers).keys()) {
      paint(service, net, 'deselected');
    }
  },

  clear(service: InteractionService, isGray: boolean | undefined): void {
    for (const net of service.getNodes(service.NodeType.RADAR_NET, false)) {
      paint(service, net, isGray ? 'deselected' : 'normal');
    }
  },
};

export default RadarNets;

/** How many of the markers lie on each net. */
function countByNet(markers: readonly Element[]): Map<Element, number> {
  const counts = new Map<Element, number>();
  const netsByGroup = new Map<Element | null, Element[]>();

  for (const marker of markers) {
    const group = marker.closest(`.${DATAPOINT_GROUP}`);
    // The nets of a group are queried once and kept for its other markers. A marker outside a
    // group gets an empty list and is not counted.
    const nets = netsByGroup.get(group) ?? [...(group?.querySelectorAll(`.${RADAR_NET}`) ?? [])];
    const net = nets.find((one) => seriesOf(one) === seriesOf(marker));

    netsByGroup.set(group, nets);
    if (net) {
      counts.set(net, (counts.get(net) ?? 0) + 1);
    }
  }
  return counts;
}

function seriesOf(element: Element): number | undefined {
  return DataGraphics.getData<NodeData>(element)?.seriesIndex;
}

/** An area or a line that the chart does not show stays unseen in every state. */
function paint(service: InteractionService, net: Element, state: PointState): void {
  const properties = service.getProperties();
  // The normal state has no look of its own, so neither a colour nor an opacity is passed on from
  // the settings.
  const area = state === 'normal' ? {} : properties.get<Look>(`interaction.${state}.area`);
  const color = Paint.getColors(service, net, area.color).customizedColor;
  const isFilled = DataGraphics.getData<NetData>(net)?.visibility === 'visible';
  const lineOpacity = state === 'selected' ? 1 : undefined;

  net.classList.toggle(RADAR_NET_SELECTED, state === 'selected');
  Paint.set(net, {
    fill: color,
    stroke: color,
    'fill-opacity': isFilled ? (area.opacity ?? undefined) : undefined,
    'stroke-opacity': properties.get('plotArea.line.visible') ? lineOpacity : 0,
  });
}
