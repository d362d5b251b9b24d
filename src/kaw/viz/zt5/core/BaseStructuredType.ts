import { declareClass } from '../../../ui/base/declareClass.ts';
import type { Arguments } from '../../../ui/base/declared.ts';
import { Element } from '../../../ui/core/Element.ts';
import type { PropertyTree } from '../../framework/core/options.ts';
import '../../library.ts';
import { PartsMetadata } from './PartsMetadata.ts';
import parts from './parts.ts';

/**
 * Holds settings of one part of a legacy chart. Only those that somebody has set reach the chart: for
 * the others its type and the theme have values of their own, whatever the default says here.
 */
export class BaseStructuredType extends Element {
  static {
    declareClass(
      this,
      'kaw.viz.zt5.core.BaseStructuredType',
      { metadata: { library: 'kaw.viz' } },
      PartsMetadata,
    );
  }

  constructor(...args: Arguments<BaseStructuredType>) {
    super(...args);
  }

  /** Null and undefined unset the property. A default that is set makes a difference, too. */
  override setProperty(name: string, value: unknown, suppressInvalidate?: boolean): this {
    const wasSet = !this.isPropertyInitial(name);
    const isSet = value !== null && value !== undefined;

    super.setProperty(name, value, suppressInvalidate);
    if (!isSet) {
      delete this.mProperties[name];
    }
    return isSet === wasSet ? this : this._invalidateUnlessSuppressed(suppressInvalidate);
  }

  _getOrCreate(name: string): BaseStructuredType | null {
    return parts.getOrCreate(this, name);
  }

  /** What is set here and in the parts below, as the engine takes it. */
  _getOptions(): PropertyTree {
    const names = Object.keys(this.getMetadata().getAllProperties());
    const set = names.filter((name) => !this.isPropertyInitial(name));

    return {
      ...Object.fromEntries(set.map((name) => [name, this.getProperty(name)])),
      ...parts.optionsOf(this),
    };
  }
}
export default BaseStructuredType;
