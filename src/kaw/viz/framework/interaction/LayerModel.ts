import type { Point } from './events.ts';
import type { PathShape, PolyLineShape, RectShape, Shape, TextShape } from './shapes.ts';

/** What is to be drawn into one group of a layer, and what it is cut to. */
export class LayerModel {
  readonly id: string;
  readonly offset?: Partial<Point>;
  private readonly _children: Shape[] = [];
  private _masks?: LayerModel;

  constructor(id?: string, offset?: Partial<Point>) {
    this.id = id || 'default';
    this.offset = offset;
  }

  addRect(shape: RectShape): this {
    return this._add({ kind: 'rect', shape });
  }

  addPath(shape: PathShape): this {
    return this._add({ kind: 'path', shape });
  }

  addPolyLine(shape: PolyLineShape): this {
    return this._add({ kind: 'polyLine', shape });
  }

  addText(shape: TextShape): this {
    return this._add({ kind: 'text', shape });
  }

  children(): readonly Shape[] {
    return this._children;
  }

  /** Takes the shapes outside which nothing of the group is seen. */
  getMaskManager(): LayerModel {
    this._masks ??= new LayerModel();
    return this._masks;
  }

  getAllMasks(): readonly Shape[] {
    return this._masks?.children() ?? [];
  }

  private _add(child: Shape): this {
    this._children.push(child);
    return this;
  }
}

export default LayerModel;
