/*
 * Turns one element of a flow into a module for a chart's root, together with its ties to the
 * plot. The element's id is first translated to a module id, and that one decides the treatment:
 * both kinds of legend take the plot's colours, interaction and data filter listen to its events,
 * and the rest get a module alone. Each dependency has `root.main.plot` as its source, so the
 * chart must keep its plot there.
 */
import type { AttributeDependency, EventDependency, ModuleNode } from '../manifests/types.ts';
import ElementMapping from './ElementMapping.ts';
import FlowConstant from './FlowConstant.ts';

export interface ElementPlace {
  /** Of the element. */
  id: string;
  /** One that is free in the chart's root. */
  name: string;
  place: string;
  propertyCategory: string;
  /** The axis of the data that a legend reads, counted from 1. */
  aaIndex?: number | string;
}

/** How an element joins its chart. */
export interface PlacedElement {
  /** Its name in the chart's root. Authors' own elements have none of their own. */
  key?: string;
  module: ModuleNode & { id: string };
  attributes?: AttributeDependency[];
  events?: EventDependency[];
  /** Whether it reads cross tables alone. */
  legacyDataAdapter: boolean;
}

const PLOT = 'root.main.plot';
const {
  CONST_DATA_FILTER: DATA_FILTER,
  CONST_INTERACTION_NAME: INTERACTION,
  CONST_LEGENDS_MODULE_KEY: LEGENDS_KEY,
  CONST_LEGENDS_NAME: LEGENDS,
  CONST_LEGEND_NAME: LEGEND,
} = FlowConstant;

function placeElement(element: ElementPlace): PlacedElement {
  const { id, place: position, propertyCategory } = element;
  // An id without a mapping serves as the module id itself. `hasOwn` keeps an id such as
  // "toString" from finding an inherited member.
  const moduleId = Object.hasOwn(ElementMapping, id) ? ElementMapping[id] : id;
  const properties = { layout: { position, priority: 1 } };
  const module = { id: moduleId, configure: { propertyCategory, properties } };

  switch (moduleId) {
    case LEGEND:
      return placeLegend(element, module);
    case LEGENDS:
      return placeLegends(element, module);
    case INTERACTION:
      return {
        key: 'interaction',
        module,
        events: [listen('initialized.interaction', 'root.interaction', 'initialize')],
        legacyDataAdapter: true,
      };
    case DATA_FILTER:
      // Built anew rather than from `module`, so the element's place is dropped and the filter has
      // no layout.
      return {
        key: 'dataFilter',
        module: {
          id: moduleId,
          configure: {
            propertyCategory,
            properties: { preRender: null, postRender: null, visible: true },
          },
        },
        events: ['showDataFilter', 'hideDataFilter'].map((type) =>
          listen(`${type}.DataFilter`, 'root.dataFilter', type),
        ),
        legacyDataAdapter: false,
      };
    default:
      return { module, legacyDataAdapter: false };
  }
}

function placeLegend(element: ElementPlace, module: PlacedElement['module']): PlacedElement {
  const { position, priority } = module.configure!.properties!.layout;
  const properties = {
    layout: { position, priority, order: 0 },
    isScrollable: true,
    type: kindOf(element),
    drawingEffect: '',
  };
  // The key and the path in `attributes` both come from `element.name`. They must agree, or the
  // colours go to a module that isn't there.
  return {
    key: element.name,
    module: {
      ...module,
      data: { aa: [axisOf(element)] },
      configure: { ...module.configure, properties },
    },
    attributes: [takeColors(`root.${element.name}`)],
    legacyDataAdapter: true,
  };
}

/** A group has its legend inside. */
function placeLegends(element: ElementPlace, module: PlacedElement['module']): PlacedElement {
  const { layout } = module.configure!.properties!;
  const properties = { layout: { ...layout, alignment: 'right' }, type: kindOf(element) };

  // The group has a fixed key, so `element.name` plays no part here. The colours go to the legend
  // inside, not to the group.
  return {
    key: LEGENDS_KEY,
    module: {
      ...module,
      configure: { ...module.configure, properties },
      modules: {
        layout: { id: 'kaw.viz.modules.layout.stack' },
        legend: {
          id: LEGEND,
          configure: { propertyCategory: 'legend', properties: { layout: { order: 0 } } },
          data: { aa: [axisOf(element)] },
        },
      },
    },
    attributes: [takeColors(`root.${LEGENDS_KEY}.legend`)],
    legacyDataAdapter: true,
  };
}

/** "ColorLegend" and the like. */
function kindOf({ id }: ElementPlace): string {
  // Takes the element's own id, not the mapped one: "a.b.ColorLegend" gives "ColorLegend". Without
  // a dot `lastIndexOf` gives -1, and the whole id remains.
  return id.slice(id.lastIndexOf('.') + 1);
}

function axisOf({ aaIndex }: ElementPlace): number {
  // Both 2 and "2" give 2. A missing index becomes the text "undefined" and parses to NaN, which
  // fails the comparison below just as 0 and negatives do, so the first axis is taken.
  const axis = Number.parseInt(String(aaIndex), 10);
  return axis > 0 ? axis : 1;
}

function takeColors(targetModule: string): AttributeDependency {
  return { targetModule, target: 'colorPalette', sourceModule: PLOT, source: 'colorPalette' };
}

function listen(type: string, targetModule: string, listener: string): EventDependency {
  return { type, sourceModule: PLOT, targetModule, listener };
}

export default placeElement;
