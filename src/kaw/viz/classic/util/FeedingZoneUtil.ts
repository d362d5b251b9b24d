/*
 * Turns a chart type and its drawn picture into named zones, each with the feeds it accepts and
 * the corner points of its places. The type's plot leads to a family of rules, and the type's id
 * decides whether the chart is measured as a single one, by its repeated cells or by its shared
 * axes. Rules are first narrowed to what the type's module tree has, then matched by CSS class
 * against the drawn elements. Nothing is kept between calls, so the zones mirror the picture at
 * the moment of the call, which therefore has to come after drawing.
 */
import Geometry, { type Box } from '../../../ui/dom/Geometry.ts';
import SVG from '../../framework/common/util/SVG.ts';
import VizManifests from '../api/manifest/Viz.ts';
import type { ChartFeedDefinition, ModuleNode } from '../manifests/types.ts';
import type { ChartType } from '../manifests/Viz.ts';
import modules from '../modules/Manifest.ts';
import cornersOf, { type Corners } from '../modules/util/cornersOf.ts';
import type NodeSelection from '../svg/NodeSelection.ts';
import families, { type ZoneFamily, type ZoneRule } from './feedingZones/families.ts';
import type { FeedingZone, ZoneFunction } from './feedingZones/types.ts';

type Nodes = ModuleNode['modules'];

/** A chart, or the cell that it repeats, as its type describes it. */
interface Described {
  type: ChartType;
  nodes: Nodes;
}

const MULTIPLIER = 'multiplier';
/** A scroll bar takes the place of an axis. */
const SCROLL_BAR = 'kaw.viz.chart.elements.scrollbar';

/** Where fields can be dropped on a drawn chart. The places are those in the chart's picture. */
const FeedingZoneUtil = {
  /** The function of the type itself, or one that goes by the feeds of its plot. */
  getFeedingZoneFunction(chartType: string): ZoneFunction {
    const type = VizManifests.get(chartType)[0];
    if (type.feedingZone) {
      return type.feedingZone;
    }
    // The family is looked up once, when the function is asked for; the places are measured anew
    // at each of its calls.
    const family = families[familyOf(type)];

    return (_, root) => {
      if (!family) {
        return [];
      }
      // The order counts: an id with both words is treated as a trellis.
      const compose = type.id.includes('trellis')
        ? withSharedAxes
        : type.id.includes('multi')
          ? withCells
          : single;
      return compose(family, type, root);
    };
  },
};

/** The set of feeds that the plot names. */
function familyOf({ id, modules: tops }: ChartType): string {
  const main = tops?.root?.modules?.main;
  const isRepeated = /multi|trellis/.test(id);
  // Repeated charts hold their cell's plot one level deeper, at main, plot, plot, while in the
  // scatter matrix main itself names the feeds.
  const plot = id === 'viz/scatter_matrix' ? main : main?.modules?.plot;
  const node = isRepeated ? plot?.modules?.plot : plot;
  const feeds = node?.id ? modules.get(node.id)?.feeds : undefined;

  // Feeds given as a plain list have no id, so they end as the empty text, just like a missing
  // module.
  return (feeds && !Array.isArray(feeds) && feeds.id) || '';
}

function single(
  { chart, legends }: ZoneFamily,
  type: ChartType,
  root: NodeSelection,
): FeedingZone[] {
  const described = { type, nodes: type.modules };
  // In the scatter matrix, chart rules search only within the plot, but legends are still sought
  // in the whole picture.
  const area = type.id === 'viz/scatter_matrix' ? root.select('.v-m-plot') : root;
  // what stands in space is no upright rectangle
  const rules = type.id.includes('3d')
    ? chart.map((rule): ZoneRule => ({ ...rule, box: 'own' }))
    : chart;

  return [...zonesOf(rules, described, area), ...zonesOf(legends, described, root)];
}

/** The chart is repeated for members, which head the columns and rows. */
function withCells(
  { chart, legends }: ZoneFamily,
  type: ChartType,
  root: NodeSelection,
): FeedingZone[] {
  // Chart rules look up names among the cell's own modules, legends among those of the whole
  // chart.
  const cell = type.modules?.root?.modules?.main?.modules?.plot?.modules;
  // Only the first match is measured, and it gives no place if it holds no drop area, even when a
  // later match has one.
  const first = (className: string) =>
    root
      .selectAll<SVGGraphicsElement>(className)
      .nodes()
      .slice(0, 1)
      .flatMap((node) => boundsOf(node, 'bound'));

  return [
    ...zonesOf(chart, { type, nodes: cell }, root.select('.v-m-plot')),
    ...zonesOf(legends, { type, nodes: type.modules }, root),
    { name: 'mainPlot', feedDef: type.allFeeds(), bound: first('.v-m-plot') },
    {
      name: MULTIPLIER,
      feedDef: feedsOf(type, [MULTIPLIER]),
      bound: [...first('.v-m-xAxis2'), ...first('.v-m-yAxis')],
    },
  ];
}

/** The cells share their axes, which are parts of the page beside them. */
function withSharedAxes(family: ZoneFamily, type: ChartType, root: NodeSelection): FeedingZone[] {
  const described = { type, nodes: type.modules };
  const legends = root.select('.v-m-legends').node() as HTMLElement | null;
  // Legend places are measured within their own picture, so the offset of their element is added
  // below: with left "400px" and top "20px", the corner [5, 10] becomes [405, 30]. A missing or
  // unreadable offset counts as 0.
  const [left, top] = [legends?.style.left, legends?.style.top].map(
    (side) => parseFloat(side!) || 0,
  );
  const pageBox = (name: string) => pageBoxOf(root, `.v-m-${name}`);

  return [
    ...rulesFor(family.sharedAxes ?? [], described).map((rule) => ({
      name: rule.name,
      feedDef: feedsFor(rule, described),
      bound: pageBox(rule.name),
    })),
    { name: 'mainPlot', feedDef: type.allFeeds(), bound: pageBox('plot') },
    ...zonesOf(family.legends, described, root).map((zone) => ({
      ...zone,
      bound: zone.bound.map((corners) =>
        corners.map(([x, y]): Corners[number] => [x + left, y + top]),
      ),
    })),
    {
      name: MULTIPLIER,
      feedDef: feedsOf(type, [MULTIPLIER]),
      bound: [...pageBox('trellisXAxis'), ...pageBox('trellisYAxis')],
    },
  ];
}

// Rules

function zonesOf(
  rules: readonly ZoneRule[],
  described: Described,
  root: NodeSelection,
): FeedingZone[] {
  return rulesFor(rules, described).map((rule) => ({
    name: rule.name,
    feedDef: feedsFor(rule, described),
    bound: root
      .selectAll<SVGGraphicsElement>(`.${rule.className ?? `v-m-${rule.name}`}`)
      .nodes()
      .flatMap((node) => boundsOf(node, rule.box)),
  }));
}

/** Those whose module the chart has. */
function rulesFor(rules: readonly ZoneRule[], { nodes }: Described): ZoneRule[] {
  return rules.filter(({ name, className }) => {
    const node = findNode(nodes, name);
    // A rule with its own class, or the one for the plot, needs no module of that name.
    return className || name === 'plot' || (node && node.id !== SCROLL_BAR);
  });
}

/** The first of that name from the top, in each module before the next one. */
function findNode(nodes: Nodes, name: string): ModuleNode | null | undefined {
  if (nodes && Object.hasOwn(nodes, name)) {
    return nodes[name];
  }
  // Reached only if this level lacks the name, so a module here wins over a deeper one of the same
  // name.
  for (const node of Object.values(nodes ?? {})) {
    const found = findNode(node?.modules, name);
    if (found) {
      return found;
    }
  }
  return undefined;
}

function feedsFor({ name, feeds }: ZoneRule, { type, nodes }: Described): ChartFeedDefinition[] {
  switch (feeds) {
    case 'all':
      return type.allFeeds();
    case 'data':
      return type.allFeeds().filter(({ id }) => id !== MULTIPLIER);
    case 'axis': {
      // An axis whose module is not found, or has no type set, counts as one of labels.
      const isValueAxis = findNode(nodes, name)?.configure?.properties?.type === 'value';
      return feedsOf(type, [isValueAxis ? 'primaryValues' : 'axisLabels']);
    }
    default:
      return feedsOf(type, feeds);
  }
}

function feedsOf(type: ChartType, ids: readonly string[]): ChartFeedDefinition[] {
  // The result keeps the order of the type's feeds, not that of the ids; ids that the type lacks
  // drop out.
  return type.allFeeds().filter(({ id }) => ids.includes(id));
}

// Places

function boundsOf(element: SVGGraphicsElement, box: ZoneRule['box']): Corners[] {
  const bound = element.querySelector<SVGGraphicsElement>('.v-bound');
  // "own" ignores a drop area even if there is one, "any" falls back to the element, and otherwise
  // an element without a drop area yields no place.
  const drawn = box === 'own' ? element : (bound ?? (box === 'any' ? element : null));

  return drawn ? [cornersOf(inPicture(drawn, element))] : [];
}

/** The drop area is taken as if it stood in the module's own coordinates. */
function inPicture(drawn: SVGGraphicsElement, element: SVGGraphicsElement): Box {
  const { x, y, width, height } = drawn.getBBox();
  const picture = element.ownerSVGElement;
  // Only the shift of the transform is used, not scaling or rotation: a box at (10, 5) in a module
  // moved by (40, 20) lies at (50, 25) with its size unchanged.
  const { e, f } = picture ? SVG.getTransformToElement(element, picture) : { e: 0, f: 0 };

  return { x: x + e, y: y + f, width, height };
}

function pageBoxOf(root: NodeSelection, selector: string): Corners[] {
  const node = root.select(selector).node();
  const chart = root.node()!;

  if (!node) {
    return [];
  }
  const [box, origin] = [node, chart].map((one) => Geometry.boxOf(one));
  // Both boxes are measured alike, so the difference is relative to the chart: a part at x 130 in
  // a chart at x 100 gets 30.
  return [cornersOf({ ...box, x: box.x - origin.x, y: box.y - origin.y })];
}

export default FeedingZoneUtil;
