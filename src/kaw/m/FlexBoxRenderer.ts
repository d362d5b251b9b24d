/*
 * Writes a flexible box: its settings become classes and styles of the root element, and its items
 * follow inside. What concerns an item's place in the layout goes to the element that is the
 * direct child of the box. This is a wrapper for ordinary items, the root of a nested box, or the
 * item itself in a bare box.
 */
import type { Control } from '../ui/core/Control.ts';
import type { RendererInterface } from '../ui/core/rendering/RendererInterface.ts';
import type { FlexBox } from './FlexBox.ts';
import { FlexItemData } from './FlexItemData.ts';
import BareItemStyles from './flexBox/BareItemStyles.ts';
import library from './library.ts';
import writeTooltip from './shared/writeTooltip.ts';

const { FlexDirection, FlexRendertype } = library;

const FlexBoxRenderer = {
  apiVersion: 2,

  render(rm: RendererInterface, box: FlexBox): void {
    const tagName = box.getRenderType() === FlexRendertype.List ? 'ul' : 'div';
    rm.openStart(tagName, box);
    // Asks for the parent only, not for its render type. In a List box a nested box therefore has
    // the item class and the layout styles on its own root as well as on the li around it.
    if (box.getParent()?.isA('kaw.m.FlexBox')) {
      FlexBoxRenderer.addItemClass('kawMFlexItem', box, true, rm);
      const layoutData = box.getLayoutData();
      if (layoutData instanceof FlexItemData) {
        layoutData.setFlexItemStyles(rm);
      }
    } else if (box.getFitContainer()) {
      rm.class('kawMFlexBoxFit');
    }

    const direction = box.getDirection();
    const isColumn =
      direction === FlexDirection.Column || direction === FlexDirection.ColumnReverse;
    rm.class('kawMFlexBox');
    if (box.getDisplayInline()) {
      rm.class('kawMFlexBoxInline');
    }
    // Axis and reversal are separate classes: ColumnReverse gives kawMVBox and kawMFlexBoxReverse,
    // RowReverse gives kawMHBox and kawMFlexBoxReverse.
    rm.class(isColumn ? 'kawMVBox' : 'kawMHBox');
    if (direction === FlexDirection.RowReverse || direction === FlexDirection.ColumnReverse) {
      rm.class('kawMFlexBoxReverse');
    }
    rm.class(`kawMFlexBoxJustify${box.getJustifyContent()}`);
    rm.class(`kawMFlexBoxAlignItems${box.getAlignItems()}`);
    rm.class(`kawMFlexBoxWrap${box.getWrap()}`);
    rm.class(`kawMFlexBoxAlignContent${box.getAlignContent()}`);
    FlexBoxRenderer.addItemClass(`kawMFlexBoxBG${box.getBackgroundDesign()}`, box, true, rm);

    rm.style('height', box.getHeight()).style('width', box.getWidth());
    rm.style('gap', box.getGap());
    // Must come after the shorthand, which would otherwise override both. A gap of "1rem" with a
    // rowGap of "2rem" leaves 2rem between rows and 1rem between columns.
    rm.style('row-gap', box.getRowGap()).style('column-gap', box.getColumnGap());
    writeTooltip(rm, box);
    rm.openEnd();
    FlexBoxRenderer.renderItems(box, rm);
    rm.close(tagName);
  },

  /** A nested box takes part by itself; other items get an element around them, unless bare. */
  renderItems(box: FlexBox, rm: RendererInterface): void {
    const renderType = box.getRenderType();
    const wrapper = renderType === FlexRendertype.List ? 'li' : 'div';
    for (const item of box.getItems()) {
      if (renderType === FlexRendertype.Bare) {
        // With no element around the item, the class has to be on the control before it is
        // rendered.
        FlexBoxRenderer.addItemClass('kawMFlexItem', item, false, rm);
        BareItemStyles.follow(item);
        rm.renderControl(item);
      } else if (renderType === FlexRendertype.Div && item.isA('kaw.m.FlexBox')) {
        // No wrapper here: the nested box finds this box as its parent and writes the item class
        // and its layout data itself.
        rm.renderControl(item);
      } else {
        renderWrapped(rm, item, wrapper);
      }
    }
  },

  /** Gives a class to an item: to the element that is being written, or as a style class. */
  addItemClass(name: string, item: Control, isBeingRendered: boolean, rm: RendererInterface): void {
    if (!isBeingRendered) {
      // Nothing is open for the item yet, so the class is kept on the control and not written to
      // the renderer.
      item.addStyleClass(name);
    } else if (!item.hasStyleClass(name)) {
      // Reached only if the control does not have the class already. A nested box in a bare one
      // got kawMFlexItem as a style class just before, so it is not written a second time.
      rm.class(name);
    }
  },
};

function renderWrapped(rm: RendererInterface, item: Control, tagName: string): void {
  const layoutData = item.getLayoutData();
  rm.openStart(tagName).class('kawMFlexItem');
  // The wrapper is written for an invisible item too, and this class hides it. FlexBox invalidates
  // itself when the visibility of an item changes, so that the class is decided anew.
  if (!item.getVisible()) {
    rm.class('kawUiHiddenPlaceholder');
  }
  if (layoutData instanceof FlexItemData) {
    layoutData.setFlexItemStyles(rm);
  }
  rm.openEnd().renderControl(item).close(tagName);
}

export default FlexBoxRenderer;
