/*
 * Stacks one fixed control above any number of flexible ones and keeps the top padding of the root
 * equal to the height of the fixed control. After a rendering the padding is set once directly,
 * and from then on ResizeHandler calls _onFixContentResize when the fixed control changes its
 * size. Without fixed content, or with fitParent off, no handler is registered.
 */
import Log from '../base/Log.ts';
import { declareClass } from '../ui/base/declareClass.ts';
import type { Arguments } from '../ui/base/declared.ts';
import { Control } from '../ui/core/Control.ts';
import ResizeHandler from '../ui/core/ResizeHandler.ts';
import SimpleFixFlexRenderer from './SimpleFixFlexRenderer.ts';
import './library.ts';

/** A fixed area on top, and below it a flexible one that takes the rest of the height. */
export class SimpleFixFlex extends Control {
  static readonly FIX_AREA_CHARACTER_COUNT_RECOMMENDATION = 200;
  /**
   * Static fields are set in order, so the count that this text reads through "this" has to stand
   * above it.
   */
  static readonly FIX_AREA_CHARACTERS_ABOVE_RECOMMENDED_WARNING =
    `It is recommended to use less than ${this.FIX_AREA_CHARACTER_COUNT_RECOMMENDATION} characters as a value state text.`;

  static {
    declareClass(this, 'kaw.m.SimpleFixFlex', {
      metadata: {
        library: 'kaw.m',
        properties: { fitParent: { type: 'boolean', group: 'Appearance', defaultValue: true } },
        aggregations: {
          fixContent: { type: 'kaw.ui.core.Control', multiple: false },
          flexContent: { type: 'kaw.ui.core.Control', multiple: true, singularName: 'flexContent' },
        },
      },
      renderer: SimpleFixFlexRenderer,
    });
  }

  constructor(...args: Arguments<SimpleFixFlex>) {
    super(...args);
  }

  declare _resizeId: string | undefined;

  override onAfterRendering(): void {
    const fixed = this.getFixContent();
    // Missing or unrendered fixed content counts as 0 characters. A text of 200 characters passes,
    // one of 201 is logged.
    const length = fixed?.getDomRef()?.textContent?.length ?? 0;
    if (length > SimpleFixFlex.FIX_AREA_CHARACTER_COUNT_RECOMMENDATION) {
      Log.warning(SimpleFixFlex.FIX_AREA_CHARACTERS_ABOVE_RECOMMENDED_WARNING, String(this));
    }

    // The handler of the previous rendering goes first; otherwise handlers would pile up with each
    // rendering.
    ResizeHandler.deregister(this._resizeId);
    if (fixed && this.getFitParent()) {
      this._resizeId = ResizeHandler.register(fixed, () => this._onFixContentResize());
      this._onFixContentResize();
    }
  }

  override exit(): void {
    ResizeHandler.deregister(this._resizeId);
  }

  /** The fixed area lies over the root's padding. */
  _onFixContentResize(): void {
    // A height of 0, as for an element that is not displayed, leaves the padding as it was.
    const height = this.getFixContent()?.getDomRef()?.clientHeight;
    if (height) {
      this.getDomRef()?.style.setProperty('padding-top', `${height}px`);
    }
  }
}

export default SimpleFixFlex;
