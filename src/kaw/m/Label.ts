/*
 * Declares a label control made of properties and a few methods that answer for them. The static
 * block registers the metadata with its renderer, then has LabelEnablement enrich the prototype.
 * On rendering, LabelRenderer reads the properties, but asks isWrapping() and isDisplayOnly()
 * where a subclass may answer differently.
 */
import { declareClass } from '../ui/base/declareClass.ts';
import type { Arguments } from '../ui/base/declared.ts';
import { type AccessibilityInfo, Control } from '../ui/core/Control.ts';
import LabelEnablement, { type LabelLinks } from '../ui/core/LabelEnablement.ts';
import LabelRenderer from './LabelRenderer.ts';
import type { OverflowToolbarConfig } from './overflowToolbar/configs.ts';

/**
 * Exists for the type checker only: it gives the class the members of LabelLinks and leaves no
 * code behind.
 */
export interface Label extends LabelLinks {}

/** Names another control. */
// biome-ignore lint/suspicious/noUnsafeDeclarationMerging: the enrichment below adds the members
export class Label extends Control {
  static {
    declareClass(this, 'kaw.m.Label', {
      metadata: {
        library: 'kaw.m',
        interfaces: [
          'kaw.ui.core.Label',
          'kaw.ui.core.IShrinkable',
          'kaw.m.IOverflowToolbarContent',
        ],
        properties: {
          text: { type: 'string', group: 'Misc', defaultValue: null, bindable: true },
          design: { type: 'kaw.m.LabelDesign', defaultValue: 'Standard' },
          textDirection: { type: 'kaw.ui.core.TextDirection', defaultValue: 'Inherit' },
          textAlign: { type: 'kaw.ui.core.TextAlign', defaultValue: 'Begin' },
          vAlign: { type: 'kaw.ui.core.VerticalAlign', defaultValue: 'Inherit' },
          width: { type: 'kaw.ui.core.CSSSize', defaultValue: '' },
          wrapping: { type: 'boolean', defaultValue: false },
          wrappingType: { type: 'kaw.m.WrappingType', defaultValue: 'Normal' },
          /** The labelled control must be filled in. */
          required: { type: 'boolean', defaultValue: false },
          /** The labelled control can't be changed. */
          displayOnly: { type: 'boolean', defaultValue: false },
          showColon: { type: 'boolean', defaultValue: false },
        },
        associations: { labelFor: { type: 'kaw.ui.core.Control', multiple: false } },
      },
      renderer: LabelRenderer,
    });
    // Works on the prototype, so it runs once and the labels share the result.
    LabelEnablement.enrich(this.prototype);
  }

  constructor(...args: Arguments<Label>) {
    super(...args);
  }

  /** This and `isWrapping` are what counts: the row of a form answers them for its label. */
  isDisplayOnly(): boolean {
    return this.getDisplayOnly();
  }

  isWrapping(): boolean {
    return this.getWrapping();
  }

  /**
   * The text defaults to null, so a label without one is described by an empty string.
   */
  override getAccessibilityInfo(): AccessibilityInfo {
    return { description: this.getText() ?? '' };
  }

  getOverflowToolbarConfig(): OverflowToolbarConfig {
    return { canOverflow: true };
  }

  /**
   * The key main is the one LabelRenderer passes to getTextForRender, so the two must change
   * together.
   */
  getTextsToBeHyphenated(): Record<string, string> {
    return { main: this.getText() ?? '' };
  }
}

export default Label;
