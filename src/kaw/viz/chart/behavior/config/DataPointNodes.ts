import type ModelDataPoint from '../../../framework/chartmodel/ModelDataPoint.ts';
import Constants from '../../../framework/common/util/Constants.ts';
import type InteractionService from '../../../framework/interaction/InteractionService.ts';
import DataPointMarks from '../../components/util/DataPointMarks.ts';
import type { Target, Targets } from './selection/events.ts';

type Id = string | number;

const { DATAPOINT, DATAPOINTHIGHLIGHT } = Constants.CSS.CLASS;

/** Goes between data points' ids, their nodes and their places in the data model. */
const DataPointNodes = {
  /** Empty for a node that has none. */
  getDataPointId(target: Target | number): string {
    return typeof target === 'object'
      ? (DataPointMarks.getDataPointId(target) ?? '')
      : String(target);
  },

  getDataPoint(target: Target | number, service: InteractionService): ModelDataPoint | undefined {
    return service.getDataModel()?.getDataPoint(DataPointNodes.getDataPointId(target));
  },

  idsOf(targets: Targets | null | undefined): string[] {
    return [targets ?? []].flat().map(DataPointNodes.getDataPointId);
  },

  /** Nodes stand for themselves; an id that is not drawn is left out. */
  nodesOf(targets: Targets | null | undefined, service: InteractionService): Element[] {
    const all = [targets ?? []].flat();
    const ids = all.filter((target) => typeof target !== 'object');

    return [
      ...all.filter((target) => typeof target === 'object'),
      ...DataPointNodes.getNodes(ids, service),
    ];
  },

  /** In the order of the document. */
  getNodes(ids: readonly Id[], service: InteractionService): Element[] {
    return ids.length > 0
      ? DataPointNodes.findByDataPointIds(service.getNodes(service.NodeType.DATA_POINT, false), ids)
      : [];
  },

  findByDataPointIds(nodes: readonly Element[], ids: readonly Id[]): Element[] {
    const wanted = new Set(ids.map(String));
    return nodes.filter((node) => wanted.has(DataPointNodes.getDataPointId(node)));
  },

  findByDataPointId(parent: Element | null | undefined, id: Id): Element | undefined {
    const selector = `.${DATAPOINT}[data-datapoint-id="${Number(id)}"]`;
    return parent?.querySelector(selector) ?? undefined;
  },

  /** The label of a total has none. */
  getDataPointByDataLabel(label: Element, service: InteractionService): Element | undefined {
    const id = DataPointNodes.getDataPointId(label);
    return id ? DataPointNodes.getNodes([id], service)[0] : undefined;
  },

  /** The line between two highlighted neighbours is drawn at full strength. */
  highlight(node: Element): void {
    node.classList.add(DATAPOINTHIGHLIGHT);
  },

  unhighlight(node: Element): void {
    node.classList.remove(DATAPOINTHIGHLIGHT);
  },

  isHighlighted(node: Element): boolean {
    return node.classList.contains(DATAPOINTHIGHLIGHT);
  },
};

export default DataPointNodes;
