/*
 * Holds how one item takes part in a flexible box and writes that as CSS to a target with a style
 * method, such as the renderer while an element is open. Settings that equal the initial values of
 * CSS are left out, so an item with the defaults adds no styles.
 */
import { declareClass } from '../ui/base/declareClass.ts';
import type { Arguments } from '../ui/base/declared.ts';
import { LayoutData } from '../ui/core/LayoutData.ts';
import library from './library.ts';

/** Takes the styles of an item: a renderer that writes it, or its element. */
interface StyleTarget {
  style(name: string, value: string | number): unknown;
}

/**
 * CSS calls these two flex-start and flex-end. Other names only need lower case, so "Center"
 * becomes "center".
 */
const ALIGN_SELF: Record<string, string> = { Start: 'flex-start', End: 'flex-end' };

/** How one item of a flexible box takes part in its layout. */
export class FlexItemData extends LayoutData {
  static {
    declareClass(this, 'kaw.m.FlexItemData', {
      metadata: {
        library: 'kaw.m',
        properties: {
          alignSelf: { type: 'kaw.m.FlexAlignSelf', defaultValue: 'Auto' },
          order: { type: 'int', defaultValue: 0 },
          growFactor: { type: 'float', defaultValue: 0 },
          shrinkFactor: { type: 'float', defaultValue: 1 },
          baseSize: { type: 'kaw.ui.core.CSSSize', defaultValue: 'auto' },
          minHeight: { type: 'kaw.ui.core.CSSSize', defaultValue: 'auto' },
          maxHeight: { type: 'kaw.ui.core.CSSSize', defaultValue: '' },
          minWidth: { type: 'kaw.ui.core.CSSSize', defaultValue: 'auto' },
          maxWidth: { type: 'kaw.ui.core.CSSSize', defaultValue: '' },
        },
      },
    });
  }

  constructor(...args: Arguments<FlexItemData>) {
    super(...args);
  }

  /** Writes the styles that differ from those of any item. */
  setFlexItemStyles(target: StyleTarget): void {
    const alignSelf = this.getAlignSelf();
    if (alignSelf !== library.FlexAlignSelf.Auto) {
      target.style('align-self', ALIGN_SELF[alignSelf] ?? alignSelf.toLowerCase());
    }
    // The third entry is the value at which nothing is written. It has to match both the default
    // of the property above and what the browser assumes without the style; if a default changes
    // alone, items that rely on it behave differently.
    const styles: [name: string, value: string | number, initial: string | number][] = [
      ['order', this.getOrder(), 0],
      ['flex-grow', this.getGrowFactor(), 0],
      ['flex-shrink', this.getShrinkFactor(), 1],
      ['flex-basis', this.getBaseSize(), 'auto'],
      ['min-height', this.getMinHeight(), 'auto'],
      ['max-height', this.getMaxHeight(), ''],
      ['min-width', this.getMinWidth(), 'auto'],
      ['max-width', this.getMaxWidth(), ''],
    ];
    for (const [name, value, initial] of styles) {
      // Compared strictly with the initial value and not tested for being empty: a growFactor of 0
      // is left out, but a shrinkFactor of 0 is written as "0".
      if (value !== initial) {
        target.style(name, String(value));
      }
    }
  }
}

export default FlexItemData;
