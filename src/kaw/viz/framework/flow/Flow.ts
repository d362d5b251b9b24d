import LangManager from '../common/lang/LangManager.ts';
import Logger from '../common/log/Logger.ts';
import FlowConstant from './FlowConstant.ts';
import type FlowElement from './FlowElement.ts';

const TYPES = ['BorderSVGFlow', 'BorderDIVFlow', 'SVG', 'DIV'];

export interface FlowDefinition {
  /** Becomes the id of the chart type. */
  id?: string;
  name?: string;
  type?: string;
  /** The class name of the datasets that it takes. */
  dataModel?: string;
}

export interface PlacedElement {
  id: string;
  element: FlowElement;
  place: 'left' | 'right' | 'top' | 'bottom' | 'center';
  /** The branch of the chart's properties under which the element's lie. */
  propertyCategory: string;
}

/** A chart type as an extension describes it: elements, each at a place. */
export class Flow {
  readonly type: string;
  readonly id: string | null;
  readonly name: string | null;
  readonly dataModel?: string;
  readonly elements: PlacedElement[] = [];

  constructor(definition: FlowDefinition | undefined, type: string) {
    if (!TYPES.includes(type)) {
      Logger.error(LangManager.getLogMessage('IDS_ERROR_CAN_NOT_FIND_CATEGORY', type, 'flow'));
    }
    this.type = type;
    this.id = definition?.id ?? null;
    this.name = definition?.name ?? null;
    this.dataModel = definition?.dataModel;
  }

  /** An entry without an element is ignored. */
  addElement(entry: Partial<PlacedElement> | undefined): void {
    if (entry?.element) {
      const propertyCategory = entry.propertyCategory || 'plotArea';
      const place = entry.place || FlowConstant.CONST_POSITION_CENTER;
      this.elements.push({ element: entry.element, place, propertyCategory, id: propertyCategory });
    }
  }
}

export default Flow;
