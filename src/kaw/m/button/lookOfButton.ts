/** The properties that controls made of buttons hand on to those. */
import type { Control } from '../../ui/core/Control.ts';

const properties = {
  text: { type: 'string', defaultValue: '' },
  type: { type: 'kaw.m.ButtonType', defaultValue: 'Default' },
  width: { type: 'kaw.ui.core.CSSSize', defaultValue: null },
  enabled: { type: 'boolean', defaultValue: true },
  icon: { type: 'kaw.ui.core.URI', defaultValue: '' },
  activeIcon: { type: 'kaw.ui.core.URI', defaultValue: null },
  iconDensityAware: { type: 'boolean', defaultValue: true },
  textDirection: { type: 'kaw.ui.core.TextDirection', defaultValue: 'Inherit' },
};

const lookOfButton = {
  properties,

  /** The given values take the place of the owner's. */
  handOn(owner: Control, button: Control, values: Record<string, string | null>): void {
    for (const name of Object.keys(properties)) {
      button.setProperty(name, name in values ? values[name] : owner.getProperty(name));
    }
  },
};

export default lookOfButton;
