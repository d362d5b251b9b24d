import type { Box } from '../../../ui/dom/Geometry.ts';
import Selection from '../common/svg/Selection.ts';
import GeometryUtils, { type ClientRectangle } from '../common/util/GeometryUtils.ts';
import guid from '../common/util/guid.ts';
import type { Point } from './events.ts';
import LayerModel from './LayerModel.ts';
import shapes, { type Shape } from './shapes.ts';

/** What has been drawn under one id. */
interface Group {
  element: Selection<SVGGElement>;
  content: Selection;
  /** By their records: a record that is drawn again changes its element. */
  drawn: Map<Shape['shape'], Selection>;
}

const OVERLAY_STYLE = 'position:absolute;left:0;top:0;width:100%;height:100%;pointer-events:none';

/** A sheet above the chart, on which handlers draw marks that are no part of it: bands, outlines, lassos. */
export class ActionLayer {
  private readonly _root: Selection;
  /** The child of the chart's root. */
  private readonly _holder: Selection;
  private readonly _layer: Selection;
  private readonly _groups = new Map<string, Group>();

  constructor(root: Selection, className: string) {
    const isSvg = root.node.namespaceURI === Selection.SVG_NAMESPACE;
    const canvas = isSvg ? undefined : root.append('svg', { style: OVERLAY_STYLE });

    this._root = root;
    this._layer = (canvas ?? root).append('g', { class: className });
    this._holder = canvas ?? this._layer;
  }

  createLayer(id?: string, offset?: Partial<Point>): LayerModel {
    return new LayerModel(id, offset);
  }

  /** Adds the model's shapes to the group of its id. A group keeps the masks of its first drawing. */
  drawLayer(model: LayerModel, clip?: Box): SVGGElement | undefined {
    if (!(model instanceof LayerModel)) {
      return undefined;
    }
    if (clip) {
      model.getMaskManager().addRect(clip);
    }

    const { element, content, drawn } = this._groups.get(model.id) ?? this._createGroup(model);
    if (model.offset) {
      element.translate(model.offset.x ?? 0, model.offset.y ?? 0);
    }
    for (const child of model.children()) {
      const shape = drawn.get(child.shape) ?? append(content, child);
      drawn.set(child.shape, shape);
      shapes.update(shape, child);
    }
    return element.node;
  }

  /** Removes the group of the id, or without one all groups. */
  clear(id?: string): this {
    for (const key of id ? [id] : this._groups.keys()) {
      this._groups.get(key)?.element.remove();
      this._groups.delete(key);
    }
    return this;
  }

  /** Where the element of a shape is in the window; nothing when the shape is not drawn. */
  getBoundingClientRect(shape: Shape['shape']): ClientRectangle | undefined {
    const element = [...this._groups.values()]
      .find(({ drawn }) => drawn.has(shape))
      ?.drawn.get(shape);
    return GeometryUtils.getBoundingClientRect(element?.node);
  }

  /** Puts the layer on top of all else in the chart. */
  raise(): void {
    this._root.node.appendChild(this._holder.node);
  }

  private _createGroup(model: LayerModel): Group {
    const name = `v-m-action-layer${model.id}`;
    const element = this._layer.append('g', { class: name });
    const content = element.append('g', { class: `${name}-content` });
    const masks = model.getAllMasks();

    if (masks.length > 0) {
      const id = `${name}_${guid()}`;
      const clipPath = element.append('defs').append('clipPath', { id });

      for (const mask of masks) {
        shapes.update(append(clipPath, mask), mask);
      }
      content.attr('clip-path', `url(#${id})`);
    }

    const group = { element, content, drawn: new Map() };
    this._groups.set(model.id, group);
    return group;
  }
}

function append(parent: Selection, child: Shape): Selection {
  const element = shapes.create(child);
  parent.node.appendChild(element.node);
  return element;
}

export default ActionLayer;
