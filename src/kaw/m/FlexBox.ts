import { declareClass } from '../ui/base/declareClass.ts';
import type { Arguments } from '../ui/base/declared.ts';
import type { Event } from '../ui/base/Event.ts';
import { type AccessibilityInfo, Control } from '../ui/core/Control.ts';
import FlexBoxRenderer from './FlexBoxRenderer.ts';

/** Lays out its items one after the other, in a row or in a column. */
export class FlexBox extends Control {
  static {
    declareClass(this, 'kaw.m.FlexBox', {
      metadata: {
        library: 'kaw.m',
        properties: {
          direction: { type: 'kaw.m.FlexDirection', defaultValue: 'Row' },
          renderType: { type: 'kaw.m.FlexRendertype', defaultValue: 'Div' },
          justifyContent: { type: 'kaw.m.FlexJustifyContent', defaultValue: 'Start' },
          alignItems: { type: 'kaw.m.FlexAlignItems', defaultValue: 'Stretch' },
          alignContent: { type: 'kaw.m.FlexAlignContent', defaultValue: 'Stretch' },
          wrap: { type: 'kaw.m.FlexWrap', defaultValue: 'NoWrap' },
          backgroundDesign: { type: 'kaw.m.BackgroundDesign', defaultValue: 'Transparent' },
          /** Fill the container; counts only for a box that is no item of another one. */
          fitContainer: { type: 'boolean', defaultValue: false },
          displayInline: { type: 'boolean', defaultValue: false },
          height: { type: 'kaw.ui.core.CSSSize', defaultValue: '' },
          width: { type: 'kaw.ui.core.CSSSize', defaultValue: '' },
          gap: { type: 'kaw.ui.core.CSSGapShortHand', defaultValue: '' },
          rowGap: { type: 'kaw.ui.core.CSSSize', defaultValue: '' },
          columnGap: { type: 'kaw.ui.core.CSSSize', defaultValue: '' },
        },
        defaultAggregation: 'items',
        aggregations: {
          items: { type: 'kaw.ui.core.Control', multiple: true, singularName: 'item' },
        },
      },
      renderer: FlexBoxRenderer,
    });
  }

  constructor(...args: Arguments<FlexBox>) {
    super(...args);
  }

  override getAccessibilityInfo(): AccessibilityInfo {
    return { children: this.getItems() };
  }

  override _adopt(name: string, child: unknown): void {
    super._adopt(name, child);
    if (name === 'items' && child instanceof Control) {
      // the copy of an item comes with the listener
      child.detachEvent('_change', followVisibility).attachEvent('_change', followVisibility);
    }
  }

  override _beforeRemoval(removed: unknown, suppressInvalidate?: boolean | string): void {
    super._beforeRemoval(removed, suppressInvalidate);
    for (const item of [removed].flat().filter((child) => child instanceof Control)) {
      item.detachEvent('_change', followVisibility);
    }
  }
}

/** The element around an item is hidden with it, and the item alone would not render that. */
function followVisibility(event: Event<{ name: string }, Control>): void {
  const box = event.getSource().getParent();
  const isWrapping = box instanceof FlexBox && box.getRenderType() !== 'Bare';
  if (isWrapping && event.getParameter('name') === 'visible') {
    box.invalidate();
  }
}

export default FlexBox;
