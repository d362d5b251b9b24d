import type { Settings } from '../../base/declared.ts';
import { ManagedObject } from '../../base/ManagedObject.ts';
import type { Element } from '../../core/Element.ts';
import BindingHelper from './BindingHelper.ts';
import cardLog from './cardLog.ts';

/**
 * Gives an element the values and bindings of a manifest. Nothing has checked them: one that doesn't
 * fit its setting is logged and leaves the default, rather than costing the whole card.
 */
function applyManifestValues<Target extends Element>(
  target: Target,
  values: { [Name in keyof Settings<Target>]?: unknown },
): Target {
  for (const [name, value] of Object.entries(values)) {
    try {
      if (value !== undefined) {
        const isTooltip = name === 'tooltip';
        apply(target, name, isTooltip ? BindingHelper.formattedProperty(value, toText) : value);
      }
    } catch (error) {
      cardLog.error(`The manifest has no valid value for '${name}'`, error);
    }
  }
  return target;
}

export default applyManifestValues;

/** A placeholder that nothing has replaced is a text, though it has braces. */
function apply(target: Element, name: string, value: unknown): void {
  const meant = typeof value === 'string' ? BindingHelper.read(value) : value;
  if (BindingHelper.isBindingInfo(meant)) {
    target.bindProperty(name, BindingHelper.reuse(meant));
  } else {
    target.applySettings({ [name]: ManagedObject.escapeSettingsValue(meant) });
  }
}

/** A tooltip takes no number, as the texts beside it do. */
function toText(value: unknown): unknown {
  return typeof value === 'number' ? String(value) : value;
}
