import type { Box } from '../../../ui/dom/Geometry.ts';
import type {
  DisplayText,
  GraphicRecord,
  Query,
} from '../../framework/chartmodel/graphicRecords.ts';
import DataGraphics from '../../framework/common/util/DataGraphics.ts';
import GraphicModelUtil from '../../framework/common/util/GraphicModelUtil.ts';
import type { Matrix } from '../../framework/common/util/SVG.ts';
import type ChartView from '../views/ChartView.ts';

const NOWHERE: Box = { x: 0, y: 0, width: 0, height: 0 };

/** The drawing of one chart, with the ways to read it that all records share. It may not exist yet. */
export class Picture {
  readonly view: ChartView | undefined;

  constructor(view: ChartView | undefined) {
    this.view = view;
  }

  /** A query over all that `all` describes, or over the one node that it is given. */
  static query<One, All>(one: (node: SVGGraphicsElement) => One, all: () => All): Query<One, All> {
    return ((node?: SVGGraphicsElement) => (node ? one(node) : all())) as Query<One, All>;
  }

  /** Without a bound, all that has an area is visible. */
  static record(name: string, box = NOWHERE, bound = box): GraphicRecord {
    return { ...box, name, visible: GraphicModelUtil.isVisible(bound, box) };
  }

  /** What a node shows; the tooltip of a shortened text is no part of it. */
  static textOf(node: Node | null | undefined): string {
    if (!node || node.nodeName === 'title') {
      return '';
    }
    return node.nodeValue ?? Array.from(node.childNodes, Picture.textOf).join('');
  }

  /** The first text under the element; one that is wrapped gives its lines. */
  static linesOf(element: Element): DisplayText {
    const text = element.querySelector('text');
    const lines = Array.from(text?.querySelectorAll('tspan') ?? [], Picture.textOf);
    return lines.length > 1 ? lines : Picture.textOf(text);
  }

  /** The default renderers mark what they draw. */
  static isCustom(shape: Node | null | undefined): boolean {
    return !!shape && DataGraphics.getCustomizationInfo(shape)?.defaultRenderer !== true;
  }

  find(selector: string): SVGGraphicsElement | undefined {
    return this._root()?.querySelector<SVGGraphicsElement>(selector) ?? undefined;
  }

  findAll(selector: string): SVGGraphicsElement[] {
    return Array.from(this._root()?.querySelectorAll<SVGGraphicsElement>(selector) ?? []);
  }

  /** Nothing for what is not there. */
  boxOf(element: SVGGraphicsElement, placed?: SVGGraphicsElement): Box;
  boxOf(element: SVGGraphicsElement | null | undefined): Box | undefined;
  boxOf(element: SVGGraphicsElement | null | undefined, placed?: SVGGraphicsElement) {
    return element
      ? GraphicModelUtil.getGraphicSize(this._root() ?? element, element, placed)
      : undefined;
  }

  matrixOf(element: SVGGraphicsElement): Matrix {
    return GraphicModelUtil.getMatrix(this._root() ?? element, element);
  }

  private _root(): SVGGraphicsElement | undefined {
    return this.view?.getParent()?.node as SVGGraphicsElement | undefined;
  }
}

export default Picture;
