/*
 * Holds accessibility settings that an application can attach to a control, and writes them as
 * attributes while that control renders. The static method goes through one table of properties
 * and attributes, taking the application's value where there is one and the control's own default
 * otherwise.
 */
import './library.ts';
import { declareClass } from '../../../ui/base/declareClass.ts';
import type { Arguments } from '../../../ui/base/declared.ts';
import { Element } from '../../../ui/core/Element.ts';
import type { RendererInterface } from '../../../ui/core/rendering/RendererInterface.ts';

/** By property. */
const ATTRIBUTES = {
  label: 'aria-label',
  labelledBy: 'aria-labelledby',
  describedBy: 'aria-describedby',
  role: 'role',
  hasPopup: 'aria-haspopup',
};

type Name = keyof typeof ATTRIBUTES;

/**
 * The null default lets a property that was never set give way to the control's default.
 */
const property = { type: 'string', defaultValue: null } as const;

/** What screen readers are told of a control, in place of what it would tell them itself. */
export class AriaProperties extends Element {
  static {
    declareClass(this, 'kaw.suite.ui.commons.AriaProperties', {
      metadata: {
        library: 'kaw.suite.ui.commons',
        properties: {
          label: property,
          labelledBy: property,
          describedBy: property,
          role: property,
          hasPopup: property,
        },
      },
    });
  }

  constructor(...args: Arguments<AriaProperties>) {
    super(...args);
  }

  static writeAriaProperties(
    rm: RendererInterface,
    defaults: Partial<Record<Name, string | null>>,
    own?: AriaProperties | null,
  ): void {
    for (const [name, attribute] of Object.entries(ATTRIBUTES)) {
      // An empty string also falls back to the default, so a default cannot be blanked out this
      // way. If both are empty, the attribute is not written.
      const value = own?.getProperty(name) || defaults[name as Name];
      if (value) {
        rm.attr(attribute, value);
      }
    }
  }
}
export default AriaProperties;
