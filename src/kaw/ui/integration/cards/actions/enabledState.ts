/** Whether an action is enabled, and how its control shows that. */
import type { Element } from '../../../core/Element.ts';
import BindingHelper from '../../util/BindingHelper.ts';
import BindingResolver from '../../util/BindingResolver.ts';
import type { AttachOptions } from './CardAction.ts';

const enabledState = {
  /** For what a binding or a service gives. */
  isOn: (value: unknown) => !!value && value !== 'false',

  /** For what the manifest says: an action is enabled unless it says otherwise. */
  isAllowed: (enabled: unknown) => enabled !== false && enabled !== 'false',

  /** False only for a binding that gives no state for the data at the path. */
  isOnAt(enabled: unknown, source: Element, path: string | undefined): boolean {
    const isBound = !!enabled && typeof enabled === 'object';
    return !isBound || enabledState.isOn(BindingResolver.resolveValue(enabled, source, path));
  },

  toValue(options: AttachOptions, state: unknown): unknown {
    return enabledState.isOn(state)
      ? (options.enabledPropertyValue ?? true)
      : options.disabledPropertyValue || false;
  },

  /** Sets the property of the control, or binds it where the state is a binding. */
  show(options: AttachOptions): void {
    const { actionControl = options.control, enabledPropertyName: name, action } = options;
    const enabled = action?.enabled;
    const toValue = (state: unknown) => enabledState.toValue(options, state);

    if (enabled && typeof enabled === 'object') {
      const info = BindingHelper.formattedProperty(BindingHelper.fromRecord(enabled), toValue);
      actionControl.applySettings({ [name!]: info });
    } else {
      actionControl.applySettings({ [name!]: toValue(enabledState.isAllowed(enabled)) });
    }
  },
};

export default enabledState;
