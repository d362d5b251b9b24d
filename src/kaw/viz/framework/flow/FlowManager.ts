import type { FeedTable } from '../binding/types.ts';
import ChartPropertyRegistry from '../core/ChartPropertyRegistry.ts';
import ChartViewRegistry from '../core/ChartViewRegistry.ts';
import ChartViewFactory from './ChartViewFactory.ts';
import type { FlowDefinition } from './Flow.ts';
import Flow from './Flow.ts';
import FlowConstant from './FlowConstant.ts';
import type { ElementDefinition } from './FlowElement.ts';
import FlowElement from './FlowElement.ts';

export interface FlowRegistration {
  id?: string | null;
  name?: string | null;
  renderType?: string;
  family?: string;
  bindings?: FeedTable;
}

/** Turns flows into chart types, which are then made like the built-in ones. */
const FlowManager = {
  createElement(definition: ElementDefinition): FlowElement {
    return new FlowElement(definition);
  },

  createFlow(definition?: FlowDefinition): Flow {
    return new Flow(definition, definition?.type || FlowConstant.CONST_DEFAULT_TYPE);
  },

  /** Its charts get their data as it was given, until `registerFlow` names a family with a data model. */
  register(flow: Flow): void {
    const view = ChartViewFactory.createChartView(flow);
    const has = (kind: string) => flow.elements.some(({ element }) => element.builtIn === kind);
    const own = flow.elements.filter(({ element }) => !element.builtIn);
    const properties = own.flatMap(({ element, propertyCategory }) =>
      Object.entries(element.properties).map(([name, it]) => [`${propertyCategory}.${name}`, it]),
    );

    ChartViewRegistry.registerViewer(view.id, view);
    FlowManager.registerFlow({
      id: view.id,
      name: flow.name,
      renderType: flow.type,
      family: 'extensionChart',
      bindings: own.flatMap(({ element }) => element.elementDefinition.bindings ?? []),
    });
    ChartPropertyRegistry.register(view.id, Object.fromEntries(properties), {
      extendTitle: has('title'),
      extendLegend: has('legend'),
    });
  },

  /** Says how the charts of a type are rendered, and by which family their data is bound. */
  registerFlow({ id, name, renderType, family, bindings }: FlowRegistration): void {
    if (id && renderType) {
      ChartViewRegistry.registerRenderType(id, renderType);
    }
    if (id && bindings && family) {
      ChartViewRegistry.registerBind(id, bindings, family, name ?? undefined);
    }
  },

  unregister(chartType: string): void {
    ChartViewRegistry.unregister(chartType);
    ChartPropertyRegistry.unregister(chartType);
  },
};

export default FlowManager;
