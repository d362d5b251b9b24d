import LangManager from '../../framework/common/lang/LangManager.ts';
import Logger from '../../framework/common/log/Logger.ts';
import ObjectUtils from '../../framework/common/util/ObjectUtils.ts';
import type { ModuleManifest, VizManifest } from '../manifests/types.ts';
import flowTemplates from './flowTemplates.ts';
import placeElement from './placeElement.ts';

export interface FlowDefinition extends Partial<VizManifest> {
  type?: string;
}

export interface FlowEntry {
  element: ModuleManifest;
  /** "center" unless told otherwise, or "left", "right", "top" or "bottom". */
  place?: string;
  /** The member of the chart's properties that the element gets. */
  propertyCategory?: string;
  /** The axis of the data that a legend reads, counted from 1. */
  aaIndex?: number | string;
}

/**
 * A chart type as an extension describes it. Its plot is the first of the author's own elements in the
 * centre; all others stand around that.
 */
export class Flow {
  readonly type: string;
  /** The modules of the chart, by their names there. */
  readonly elements: Record<string, ModuleManifest> = {};
  /** What becomes of the flow in the registry; absent for a type of flow that there is not. */
  readonly flowManifest?: VizManifest;

  constructor(definition: FlowDefinition = {}, type: string) {
    this.type = type;
    if (Object.hasOwn(flowTemplates, type)) {
      this.flowManifest = {
        ...flowTemplates[type](),
        acceptPartialValidation: true,
        ...definition,
      };
      // elements join the modules, and the definition stays as it is
      this.flowManifest.modules = ObjectUtils.clone(this.flowManifest.modules);
    } else {
      Logger.error(LangManager.getLogMessage('IDS_ERROR_CAN_NOT_FIND_CATEGORY', type, 'flow'));
    }
  }

  /** An entry without an element is ignored. */
  addElement(entry?: FlowEntry): void {
    const manifest = this.flowManifest;
    if (!manifest || !entry?.element) {
      return;
    }
    const { element, place = 'center', propertyCategory = 'plotArea', aaIndex } = entry;
    const root = manifest.modules!.root!;
    root.modules ??= {};
    const name = freeName({ ...root.modules, ...this.elements }, propertyCategory);
    const placed = placeElement({ id: element.id, name, place, propertyCategory, aaIndex });
    const slots = root.modules.main?.modules;
    const isPlot = !placed.key && place === 'center' && slots?.plot?.id === '';
    const key = isPlot ? 'plot' : (placed.key ?? name);

    (isPlot ? slots! : root.modules)[key] = placed.module;
    this.elements[key] = { ...element, id: placed.module.id };

    const { attributes = [], events = [] } = manifest.dependencies ?? {};
    manifest.dependencies = {
      attributes: [...(attributes ?? []), ...(placed.attributes ?? [])],
      events: [...(events ?? []), ...(placed.events ?? [])],
    };
    manifest.legacyDataAdapter ||= placed.legacyDataAdapter;
  }
}

/** Several elements can have their settings in one category. */
function freeName(taken: object, category: string): string {
  let name = category;
  for (let count = 2; Object.hasOwn(taken, name); count++) {
    name = `${category}${count}`;
  }
  return name;
}

export default Flow;
