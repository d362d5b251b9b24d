import { declareClass } from '../ui/base/declareClass.ts';
import type { Arguments } from '../ui/base/declared.ts';
import { Control } from '../ui/core/Control.ts';
import type { AccessibilityValues } from '../ui/core/rendering/accessibilityState.ts';
import './library.ts';

const CONTEXT_CLASSES = {
  header: 'kawMHeader-CTX',
  subheader: 'kawMSubHeader-CTX',
  footer: 'kawMFooter-CTX',
};

export type BarContext = keyof typeof CONTEXT_CLASSES;

const FAST_NAVIGATION_GROUP = 'kaw-ui-fastnavgroup';

/** What pages, dialogs and popovers may ask of their headers and footers, be they bars or toolbars. */
export abstract class BarBase extends Control {
  static {
    declareClass(this, 'kaw.m.BarBase', {
      metadata: {
        library: 'kaw.m',
        abstract: true,
        interfaces: ['kaw.m.IBar'],
        associations: {
          ariaLabelledBy: {
            type: 'kaw.ui.core.Control',
            multiple: true,
            singularName: 'ariaLabelledBy',
          },
        },
      },
      renderer: null,
    });
  }

  constructor(...args: Arguments<BarBase>) {
    super(...args);
    // not in `init`: a copy gets the entry with its settings
    if (this.data(FAST_NAVIGATION_GROUP) === null) {
      this.data(FAST_NAVIGATION_GROUP, 'true', true);
    }
  }

  declare _rootRole: string | undefined;
  declare _rootAriaLevel: string | undefined;

  /** Gives the bar the look of that place in its container. */
  _applyContextClassFor(context: BarContext): this {
    for (const [name, styleClass] of Object.entries(CONTEXT_CLASSES)) {
      this.toggleStyleClass(styleClass, name === context);
    }
    return this;
  }

  /** These two count from the next rendering on. */
  _setRootAccessibilityRole(role: string): this {
    this._rootRole = role;
    return this;
  }

  _setRootAriaLevel(level: string): this {
    this._rootAriaLevel = level;
    return this;
  }

  /** Fills the record, and answers it. */
  assignAccessibilityState(values: AccessibilityValues): AccessibilityValues {
    return Object.assign(values, { role: this._rootRole ?? 'toolbar', level: this._rootAriaLevel });
  }
}

export default BarBase;
