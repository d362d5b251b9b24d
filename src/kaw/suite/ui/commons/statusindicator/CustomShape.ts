/*
 * Turns a drawing into simple shapes and shares one value out among them. Setting a definition
 * parses it and replaces the parts, which are kept as a hidden aggregation. Before a rendering
 * they take over the look of the whole and their shares of the value; _updateDom passes new shares
 * to them directly. Both use the same calculation, in which the filling options, matched by the
 * names from the drawing, set weight and order.
 */
import Log from '../../../../base/Log.ts';
import { declareClass } from '../../../../ui/base/declareClass.ts';
import type { Arguments } from '../../../../ui/base/declared.ts';
import { Circle } from './Circle.ts';
import CustomShapeRenderer from './CustomShapeRenderer.ts';
import type { FillingOption } from './FillingOption.ts';
import { Path } from './Path.ts';
import { Rectangle } from './Rectangle.ts';
import { Shape } from './Shape.ts';
import type { SimpleShape } from './SimpleShape.ts';
import parseDrawing, { type DrawnPart, type Paint } from './util/parseDrawing.ts';

/**
 * Both tables are read with the tag of a part, so a new kind of part needs an entry in each.
 */
const KINDS = { path: Path, circle: Circle, rect: Rectangle };
const GEOMETRY = {
  path: ['d'],
  circle: ['cx', 'cy', 'r'],
  rect: ['x', 'y', 'rx', 'ry', 'width', 'height'],
};

/** A corner of which one radius is given is round. */
const OTHER_RADIUS: Readonly<Record<string, string>> = { rx: 'ry', ry: 'rx' };

const number = { type: 'float', group: 'Appearance', defaultValue: 0 } as const;
const size = { type: 'string', group: 'Appearance', defaultValue: '100%' } as const;

/** A shape that is drawn as SVG. Its parts are filled one after another; those with a style decorate. */
export class CustomShape extends Shape {
  static {
    declareClass(this, 'kaw.suite.ui.commons.statusindicator.CustomShape', {
      metadata: {
        library: 'kaw.suite.ui.commons',
        properties: {
          /** The drawing, as markup. */
          definition: { type: 'string', group: 'Data', defaultValue: null },
          x: number,
          y: number,
          width: size,
          height: size,
        },
        defaultAggregation: 'fillingOptions',
        aggregations: {
          fillingOptions: {
            type: 'kaw.suite.ui.commons.statusindicator.FillingOption',
            multiple: true,
          },
          shapes: {
            type: 'kaw.suite.ui.commons.statusindicator.SimpleShape',
            multiple: true,
            visibility: 'hidden',
          },
        },
      },
      renderer: CustomShapeRenderer,
    });
  }

  /**
   * These fields are only declared. With real class fields, values set while the base constructor
   * runs would be overwritten with undefined as soon as it returns.
   */
  declare _viewBox: string | null;
  declare _paints: Paint[];
  /** The names that parts have in the drawing. */
  declare _shapeIds: Map<SimpleShape, string | null>;

  constructor(...args: Arguments<CustomShape>) {
    super(...args);
  }

  override init(): void {
    super.init();
    this._viewBox = null;
    this._paints = [];
    this._shapeIds = new Map();
  }

  /** Nothing would draw the parts anew for a definition that is the same. */
  setDefinition(definition: string | null): this {
    // An empty definition passes even when it is unchanged, so that the parts are cleared and the
    // check for a missing one runs.
    if (!definition || definition !== this.getDefinition()) {
      this.setProperty('definition', definition);
      // Has to follow the setting of the property, since the definition is read back from there.
      this._refreshInternalStructure();
    }
    return this;
  }

  /**
   * An option without an order, or with one already in use, is logged and left out, and the call
   * still returns the shape. An order of 0 is valid. Since orders differ, the sequence of the
   * filling is definite.
   */
  addFillingOption(option: FillingOption): this {
    const order = option.getOrder();
    if (order === null || order === undefined) {
      Log.fatal('The passed FillingOption has to have set its order property.');
    } else if (this.getFillingOptions().some((one) => one.getOrder() === order)) {
      Log.fatal(
        `The property 'order' has to be unique within the FillingOptions aggregation, but option with order: ${order} is already inserted. No FillingOption added.`,
      );
    } else {
      this.addAggregation('fillingOptions', option, true);
    }
    return this;
  }

  _refreshInternalStructure(): void {
    const definition = this.getDefinition();
    this.destroyAggregation('shapes', true);
    // The keys are the shapes that were just destroyed, so the names go with them.
    this._shapeIds.clear();
    if (!definition) {
      // A LibraryShape may be without a definition; for other shapes that is logged.
      if (!this.isA('kaw.suite.ui.commons.statusindicator.LibraryShape')) {
        Log.fatal('Definition has to be specified.');
      }
      return;
    }
    const { viewBox, parts, paints } = parseDrawing(definition);
    this._viewBox = viewBox;
    this._paints = paints;
    for (const part of parts) {
      const shape = createShape(part);
      // Kept on the part because it later decides whether the part is filled: one with a style
      // gets no share of the value.
      shape._style = part.style;
      this._shapeIds.set(shape, part.shapeId);
      this.addAggregation('shapes', shape, true);
    }
  }

  _getShapes(): SimpleShape[] {
    return this.getAggregation('shapes') ?? [];
  }

  /** They look as the whole does, whatever was set last. */
  override onBeforeRendering(): void {
    for (const shape of this._getShapes()) {
      const isFilled = !shape._style;
      shape.setProperty('fillingType', isFilled ? this.getFillingType() : 'None', true);
      for (const name of ['fillingDirection', 'fillingAngle', 'strokeWidth', 'strokeColor']) {
        shape.setProperty(name, this.getProperty(name), true);
      }
      shape.setProperty('fillColor', this.getFillColor(), true);
    }
    // Each part gets its own percentage, from 0 to 100, and not the value of the whole.
    for (const [shape, value] of this._getShares(this._displayedValue)) {
      shape._setInitialValue(value);
    }
  }

  /**
   * Those without an option first, then the others in their order. Only what the drawing has behind the
   * last one with an option stays at the end.
   */
  _getFillableShapes(): { shape: SimpleShape; weight: number }[] {
    const options = this.getFillingOptions();
    const fillable: { shape: SimpleShape; weight: number; order: number }[] = [];
    for (const shape of this._getShapes().filter((one) => !one._style)) {
      const id = this._shapeIds.get(shape);
      const option = id ? options.find((one) => one.getShapeId() === id) : undefined;
      // A missing, zero or negative weight counts as 1, so the total by which the shares are
      // divided is above 0 as soon as there is a part.
      const weight = Math.max(option?.getWeight() ?? 1, 0) || 1;
      fillable.push({ shape, weight, order: option?.getOrder() ?? Number.NEGATIVE_INFINITY });
      // The sort runs only when a part with an option is added. Take a without an option, b with
      // order 2, c with order 1 and d without: b gives a, b; c gives a, c, b; d is added
      // afterwards and stays last.
      if (option) {
        // Two parts without an option both have minus infinity, whose difference is NaN; the test
        // for equal orders gives 0 instead, and the stable sort keeps them as they were.
        fillable.sort((a, b) => (a.order === b.order ? 0 : a.order - b.order));
      }
    }
    return fillable;
  }

  /** What each part shows of a value. */
  private _getShares(value: number): [shape: SimpleShape, value: number][] {
    const shapes = this._getFillableShapes();
    const total = shapes.reduce((sum, { weight }) => sum + weight, 0);
    // What is left of the value passes from part to part, so the order of the shapes matters. With
    // weights 1 and 3 and a value of 40, the shares are 0.25 and 0.75: the first part takes 25 and
    // is full at 100, and the remaining 15 fill the second to 15 / 0.75 = 20. A value below 0
    // leaves all parts empty, and one above 100 fills them.
    let rest = value;
    return shapes.map(({ shape, weight }) => {
      const share = weight / total;
      const own = rest <= 0 ? 0 : rest >= 100 * share ? 100 : rest / share;
      rest -= own * share;
      return [shape, own];
    });
  }

  /** A drawing that is still to come shows the value too. */
  _updateDom(value: number): void {
    Log.debug(`Updating to ${value}`);
    this._displayedValue = value;
    const shares = this._getShares(value);
    if (shares.length === 0) {
      Log.info('Update of DOM skipped. No shape for update found');
    }
    // An error ends the loop, so the parts after the one that failed are not updated. It is logged
    // and does not reach the caller.
    try {
      for (const [shape, own] of shares) {
        shape._updateDom(own);
      }
    } catch (error) {
      Log.fatal(`Update of DOM failed. Reason: ${(error as Error).message}`);
    }
  }
}
export default CustomShape;

function createShape({ tag, attribute }: DrawnPart): SimpleShape {
  const kind = tag as keyof typeof KINDS;
  const shape: SimpleShape = new KINDS[kind]();
  for (const name of GEOMETRY[kind]) {
    // A rectangle with rx 5 and no ry gets 5 for both. Names without a partner are just asked for
    // a second time, which gives null again.
    const value = attribute(name) ?? attribute(OTHER_RADIUS[name] ?? name);
    // An attribute that is absent leaves the property at its default.
    if (value !== null) {
      // The path data stays text. The others become numbers without their unit, so "12px" is 12,
      // and what cannot be read as a number is 0.
      shape.setProperty(name, name === 'd' ? value : Number.parseFloat(value) || 0, true);
    }
  }
  return shape;
}
