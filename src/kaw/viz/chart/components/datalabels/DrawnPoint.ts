import Geometry from '../../../../ui/dom/Geometry.ts';
import type DataModel from '../../../framework/chartmodel/DataModel.ts';
import type { DataContext } from '../../../framework/chartmodel/types.ts';
import Constants from '../../../framework/common/util/Constants.ts';
import DataGraphics from '../../../framework/common/util/DataGraphics.ts';
import SVG from '../../../framework/common/util/SVG.ts';
import type { Box, Point } from '../contracts.ts';
import type { PointData } from './types.ts';

/**
 * The node of a data point, seen from a node above it. The document is asked for each fact once, so
 * an instance serves one pass. Plots only ever translate what lies between the two nodes.
 */
export class DrawnPoint {
  readonly node: SVGGraphicsElement;
  readonly id: string;
  readonly data: PointData;
  readonly context: DataContext;
  readonly addition: DataContext | undefined;
  private readonly _originOf: (node: Element | null) => Point;
  private _box: Box | undefined;

  private constructor(
    node: SVGGraphicsElement,
    originOf: (node: Element | null) => Point,
    model: DataModel | undefined,
  ) {
    this.node = node;
    this.id = node.getAttribute('data-datapoint-id') ?? '';
    this.data = DataGraphics.getData<PointData>(node) ?? {};
    this._originOf = originOf;

    const point = model?.getDataPoint(this.id);
    this.context = point?.context() ?? DataGraphics.getContext<DataContext>(node) ?? {};
    this.addition = point?.additionCtx();
  }

  /** The data points of a group, or what else is selected, as seen from the root and in its order. */
  static allIn(
    group: Element,
    root: Element,
    model?: DataModel,
    selector = `.${Constants.CSS.CLASS.DATAPOINT}`,
  ): DrawnPoint[] {
    const origins = new Map<Element | null, Point>([
      [root, { x: 0, y: 0 }],
      [null, { x: 0, y: 0 }],
    ]);
    const originOf = (node: Element | null): Point => {
      let origin = origins.get(node);
      if (!origin) {
        const outer = originOf(node!.parentElement);
        const { x, y } = SVG.translationOf(node!);
        origins.set(node, (origin = { x: outer.x + x, y: outer.y + y }));
      }
      return origin;
    };

    return Array.from(
      group.querySelectorAll<SVGGraphicsElement>(selector),
      (node) => new DrawnPoint(node, originOf, model),
    );
  }

  /** The value of the measure that it shows. */
  get value(): unknown {
    return this.context[this.context.measureNames ?? ''] ?? null;
  }

  /** Where the origin of its own coordinates lies. */
  get origin(): Point {
    return this._originOf(this.node);
  }

  /** What its mark covers. */
  get box(): Box {
    if (!this._box) {
      const { x, y, width, height } = this.data.box ?? ownBox(this.node);
      const origin = this._originOf(this.data.box ? this.node.parentElement : this.node);
      this._box = { x: x + origin.x, y: y + origin.y, width, height };
    }
    return this._box;
  }
}

/** A hidden mark has no box, so its attributes stand in. A clipped one is as large as its clip. */
function ownBox(node: SVGGraphicsElement): Box {
  const clip = node.querySelector<SVGGraphicsElement>(`.${Constants.CSS.CLASS.CLIPPATH}`);
  let box = Geometry.svgBoxOf(clip ?? node);

  if (clip && isEmpty(box)) {
    const [x, y, width, height] = ['x', 'y', 'width', 'height'].map((name) => numberOf(clip, name));
    box = { x, y, width, height };
  }
  if (isEmpty(box)) {
    for (const child of node.children) {
      box.width = Math.max(box.width, numberOf(child, 'width'));
      box.height = Math.max(box.height, numberOf(child, 'height'));
    }
  }
  return box;
}

function isEmpty({ width, height }: Box): boolean {
  return width === 0 && height === 0;
}

function numberOf(element: Element, attribute: string): number {
  return Number(element.getAttribute(attribute)) || 0;
}

export default DrawnPoint;
