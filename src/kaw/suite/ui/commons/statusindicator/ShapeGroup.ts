import '../library.ts';
import { declareClass } from '../../../../ui/base/declareClass.ts';
import type { Arguments } from '../../../../ui/base/declared.ts';
import { Control } from '../../../../ui/core/Control.ts';
import type { RendererInterface } from '../../../../ui/core/rendering/RendererInterface.ts';
import type { Shape } from './Shape.ts';
import type { StatusIndicator } from './StatusIndicator.ts';
import { ProgressHandler } from './util/ProgressHandler.ts';

/** For the whole way from empty to full, in milliseconds. */
const DURATION = 1000;

/** Milliseconds between two steps. */
const FRAME = 16;

/** Shapes that are filled together. */
export class ShapeGroup extends Control {
  static {
    declareClass(this, 'kaw.suite.ui.commons.statusindicator.ShapeGroup', {
      metadata: {
        library: 'kaw.suite.ui.commons',
        properties: {
          /** Its share of the value, beside the other groups. */
          weight: { type: 'int', group: 'Behavior', defaultValue: 1 },
        },
        defaultAggregation: 'shapes',
        aggregations: {
          shapes: { type: 'kaw.suite.ui.commons.statusindicator.Shape', multiple: true },
        },
      },
      renderer: { apiVersion: 2, render },
    });
  }

  /** That which the shapes show now. */
  declare _displayedValue: number;
  declare _animation: ProgressHandler<{ cancelled: true }> | undefined;

  constructor(...args: Arguments<ShapeGroup>) {
    super(...args);
  }

  override init(): void {
    this._displayedValue = 0;
  }

  override exit(): void {
    this._animation?.cancel();
  }

  /** Shapes may have come since the value was set. */
  override onBeforeRendering(): void {
    for (const shape of this.getShapes()) {
      shape._setInitialValue(this._displayedValue);
    }
  }

  /** The shares of the other groups change too. */
  setWeight(weight: number): this {
    this.setProperty('weight', weight, true);
    this._getIndicator()?.invalidate();
    return this;
  }

  _getIndicator(): StatusIndicator | null {
    return this.getParent() as StatusIndicator | null;
  }

  /** Small shapes change at once. A later value takes over from one on its way. */
  _setValue(value: number, isSmall: boolean): Promise<{ cancelled: true } | undefined> {
    this._animation?.cancel();
    const from = this._displayedValue;
    const duration = isSmall ? 0 : (Math.abs(value - from) / 100) * DURATION;
    const start = performance.now();

    this._animation = new ProgressHandler((run) => {
      const step = (): void => {
        if (run.isCanceled()) {
          run.stop({ cancelled: true });
          return;
        }
        const share = duration > 0 ? Math.min((performance.now() - start) / duration, 1) : 1;
        this._show(from + (value - from) * share);
        if (share < 1) {
          setTimeout(step, FRAME);
        } else {
          run.finish();
        }
      };
      step();
    });
    return this._animation.start();
  }

  private _show(value: number): void {
    this._displayedValue = value;
    this._draw();
    this._getIndicator()?._valueShown();
  }

  _draw(): void {
    for (const shape of this.getShapes()) {
      shape._updateDom(this._displayedValue);
    }
  }
}
export default ShapeGroup;

function render(rm: RendererInterface, group: ShapeGroup): void {
  rm.openStart('g', group).openEnd();
  for (const shape of group.getShapes() as Shape[]) {
    rm.renderControl(shape);
  }
  rm.close('g');
}
