/*
 * Keeps what the kinds of shape have in common: the share shown now, the colours, the alignment
 * and the direction of growth. A group hands the share in, either before a rendering or through
 * _updateDom while it animates. The colour is looked up at the time of drawing, first at the
 * indicator above and then here, so a shape can change colour without a change to its own
 * properties.
 */
import '../library.ts';
import Log from '../../../../base/Log.ts';
import { declareClass } from '../../../../ui/base/declareClass.ts';
import type { Arguments } from '../../../../ui/base/declared.ts';
import { Control } from '../../../../ui/core/Control.ts';
import type { StatusIndicator } from './StatusIndicator.ts';
import ThemingUtil from './util/ThemingUtil.ts';

const PATH = 'kaw.suite.ui.commons.statusindicator';
/**
 * Against the clock, so that a direction and a fillingAngle are read in the same way.
 */
const ANGLES: Readonly<Record<string, number>> = { Up: 0, Left: 90, Down: 180, Right: 270 };
/**
 * Both axes share the table: Left with Bottom gives "xMinYMax meet".
 */
const ALIGN: Readonly<Record<string, string>> = {
  Left: 'Min',
  Top: 'Min',
  Middle: 'Mid',
  Right: 'Max',
  Bottom: 'Max',
};

/** A drawing of which a share is filled. */
export abstract class Shape extends Control {
  static {
    declareClass(this, `${PATH}.Shape`, {
      metadata: {
        abstract: true,
        library: 'kaw.suite.ui.commons',
        properties: {
          fillingType: { type: `${PATH}.FillingType`, group: 'Behavior', defaultValue: 'Linear' },
          fillingDirection: {
            type: `${PATH}.FillingDirectionType`,
            group: 'Behavior',
            defaultValue: 'Up',
          },
          /** In degrees, against the clock from upwards. It goes before the direction. */
          fillingAngle: { type: 'int', group: 'Behavior', defaultValue: null },
          fillColor: { type: 'string', group: 'Appearance', defaultValue: 'Neutral' },
          strokeWidth: { type: 'float', group: 'Appearance', defaultValue: 0.25 },
          strokeColor: { type: 'string', group: 'Appearance', defaultValue: 'Neutral' },
          horizontalAlignment: {
            type: `${PATH}.HorizontalAlignmentType`,
            group: 'Appearance',
            defaultValue: 'Middle',
          },
          verticalAlignment: {
            type: `${PATH}.VerticalAlignmentType`,
            group: 'Appearance',
            defaultValue: 'Middle',
          },
        },
      },
    });
  }

  /**
   * With "declare" no field is emitted, so nothing resets the value once super() has returned.
   */
  declare _displayedValue: number;

  constructor(...args: Arguments<Shape>) {
    super(...args);
  }

  override init(): void {
    this._displayedValue = 0;
  }

  /** Draws a value from 0 to 100 into what is already there. */
  abstract _updateDom(value: number): void;

  getDisplayedValue(): number {
    return this._displayedValue;
  }

  /** For the next rendering. */
  _setInitialValue(value: number): void {
    // Touches no element; the renderer reads the value when it writes the mask.
    this._displayedValue = value;
  }

  setFillColor(color: string | null, suppressInvalidate?: boolean): this {
    return this.setProperty('fillColor', ThemingUtil.check(color, 'fillColor'), suppressInvalidate);
  }

  setStrokeColor(color: string | null, suppressInvalidate?: boolean): this {
    const checked = ThemingUtil.check(color, 'strokeColor');
    return this.setProperty('strokeColor', checked, suppressInvalidate);
  }

  /** Thresholds of the indicator go before the shape's own colour. */
  getDisplayedFillColor(): string | undefined {
    // The own colour serves when there is no indicator above, or when no threshold covers the
    // shown value.
    return (
      this._getIndicator()?._getThresholdColor() ?? ThemingUtil.resolveColor(this.getFillColor())
    );
  }

  _getCssStrokeColor(): string | undefined {
    return ThemingUtil.resolveColor(this.getStrokeColor());
  }

  _getIndicator(): StatusIndicator | undefined {
    let parent = this.getParent();
    // Climbs by type, not by a fixed number of steps, since a shape may sit deeper than directly
    // in a group.
    while (parent && !parent.isA(`${PATH}.StatusIndicator`)) {
      parent = parent.getParent();
    }
    return (parent as StatusIndicator | null) ?? undefined;
  }

  _buildPreserveAspectRatioAttribute(): string {
    const horizontal = ALIGN[this.getHorizontalAlignment()];
    const vertical = ALIGN[this.getVerticalAlignment()];
    return `${horizontal ? `x${horizontal}` : ''}${vertical ? `Y${vertical}` : ''} meet`;
  }

  /** From 0 to 360: 0 grows upwards, 90 to the left. */
  computeLinearFillingAngle(): number {
    const angle = this.getFillingAngle();
    if (angle !== null && angle !== undefined) {
      // The remainder keeps the sign in JavaScript, hence the added turn: -90 becomes 270, and 450
      // becomes 90.
      return ((angle % 360) + 360) % 360;
    }
    const direction = this.getFillingDirection();
    if (!Object.hasOwn(ANGLES, direction)) {
      Log.error(`Unknown FillingDirection '${direction}'`);
    }
    // An unknown direction is logged and then counts as upwards.
    return ANGLES[direction] ?? 0;
  }
}
export default Shape;
