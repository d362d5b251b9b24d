/*
 * Holds the upper end of a range of values with the colour and the spoken name that go with it.
 * The indicator finds the range for a value and takes the colour from here, resolved.
 */
import '../library.ts';
import { declareClass } from '../../../../ui/base/declareClass.ts';
import type { Arguments } from '../../../../ui/base/declared.ts';
import { Element } from '../../../../ui/core/Element.ts';
import ThemingUtil from './util/ThemingUtil.ts';

/** Gives the values up to one a colour. */
export class PropertyThreshold extends Element {
  static {
    declareClass(this, 'kaw.suite.ui.commons.statusindicator.PropertyThreshold', {
      metadata: {
        library: 'kaw.suite.ui.commons',
        properties: {
          fillColor: { type: 'string', defaultValue: 'Neutral' },
          toValue: { type: 'int', defaultValue: 0 },
          /** What screen readers call the colour. */
          ariaLabel: { type: 'string', defaultValue: null },
        },
      },
    });
  }

  constructor(...args: Arguments<PropertyThreshold>) {
    super(...args);
  }

  /**
   * What the check returns is stored, which need not be the argument.
   */
  setFillColor(color: string | null, suppressInvalidate?: boolean): this {
    return this.setProperty('fillColor', ThemingUtil.check(color, 'fillColor'), suppressInvalidate);
  }

  /**
   * Resolved at each call, so the property itself keeps the checked colour.
   */
  _getCssFillColor(): string | undefined {
    return ThemingUtil.resolveColor(this.getFillColor());
  }
}
export default PropertyThreshold;
