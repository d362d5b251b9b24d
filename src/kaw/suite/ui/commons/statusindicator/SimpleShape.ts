import Log from '../../../../base/Log.ts';
import { declareClass } from '../../../../ui/base/declareClass.ts';
import type { Arguments } from '../../../../ui/base/declared.ts';
import { Shape } from './Shape.ts';
import SimpleShapeRenderer from './SimpleShapeRenderer.ts';
import filling, { type Box } from './util/filling.ts';

/** An element of a picture, with what makes its form. */
export interface ShapeElement {
  tag: 'circle' | 'rect' | 'path';
  attributes: Readonly<Record<string, string | number | null>>;
}

/** A shape of one element. */
export abstract class SimpleShape extends Shape {
  static {
    declareClass(this, 'kaw.suite.ui.commons.statusindicator.SimpleShape', {
      metadata: { abstract: true, library: 'kaw.suite.ui.commons' },
      renderer: SimpleShapeRenderer,
    });
  }

  /** From the drawing of which it is a part; its declarations by property. */
  declare _style: Readonly<Record<string, string>> | undefined;
  declare _internalViewBox: string | undefined;

  constructor(...args: Arguments<SimpleShape>) {
    super(...args);
  }

  abstract _getSimpleShapeElement(): ShapeElement;
  abstract _getBoundingBox(): Box;

  /** The box of a path is known once it is drawn. */
  override onAfterRendering(): void {
    if (!this._useGradient()) {
      SimpleShapeRenderer._updateDomPolygon(this, this._displayedValue);
    }
  }

  _updateDom(value: number): void {
    Log.debug(`Updating to ${value}`);
    this._displayedValue = value;
    SimpleShapeRenderer._updateDomColor(this, this.getDisplayedFillColor());
    if (this._useGradient()) {
      SimpleShapeRenderer._updateDomGradient(this, value);
    } else {
      SimpleShapeRenderer._updateDomPolygon(this, value);
    }
  }

  /** An edge along an axis needs no polygon. */
  _useGradient(): boolean {
    return this.getFillingType() === 'Linear' && this.computeLinearFillingAngle() % 90 === 0;
  }

  _getPolygonPoints(value: number): string {
    const box = this._getBoundingBox();
    const points =
      this.getFillingType() === 'Circular'
        ? filling.circular(box, value, this.getFillingDirection() === 'CounterClockwise')
        : filling.linear(box, this.computeLinearFillingAngle(), value);
    return filling.toText(points);
  }
}
export default SimpleShape;
