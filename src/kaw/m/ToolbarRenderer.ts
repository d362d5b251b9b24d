/*
 * Borrows `render` from the bar mixin and adds what is a toolbar's own: the classes, size and
 * accessibility state of the root, and the children with their marks. The active state of the
 * toolbar decides whether the root gets its accessibility state here and whether a button precedes
 * the children.
 */
import type { Control } from '../ui/core/Control.ts';
import type { RendererInterface } from '../ui/core/rendering/RendererInterface.ts';
import BarRenderingMixin from './BarRenderingMixin.ts';
import type { Toolbar } from './Toolbar.ts';

const ToolbarRenderer = {
  apiVersion: 2,
  render: BarRenderingMixin.render<Toolbar>,

  decorateRootElement(rm: RendererInterface, toolbar: Toolbar): void {
    if (toolbar.getActive()) {
      rm.class('kawMTBActive');
    } else {
      this.writeAccessibilityState(rm, toolbar);
      rm.class('kawMTBInactive');
    }
    rm.class('kawMTB').class('kawMTBNewFlex').class(`kawMTB${toolbar.getStyle()}`);
    rm.class(`kawMTB-${toolbar.getActiveDesign()}-CTX`);
    rm.style('width', toolbar.getWidth()).style('height', toolbar.getHeight());
  },

  writeAccessibilityState(rm: RendererInterface, toolbar: Toolbar): void {
    const values = toolbar.assignAccessibilityState({});
    // With an empty record the renderer is not called at all.
    if (Object.keys(values).length > 0) {
      rm.accessibilityState(toolbar, values);
    }
  },

  renderBarContent(rm: RendererInterface, toolbar: Toolbar): void {
    this.renderChildren(rm, toolbar, toolbar.getContent());
  },

  renderChildren(rm: RendererInterface, toolbar: Toolbar, children: Control[]): void {
    if (toolbar.getActive()) {
      rm.renderControl(toolbar._getActiveButton());
    }
    // Hidden children and HTML controls are passed over: of an HTML control, a hidden button and a
    // label, the label is first.
    const first = children.find((child) => child.getVisible() && !isMarkup(child));
    for (const child of children) {
      if (!isMarkup(child)) {
        BarRenderingMixin.addChildClassTo(child);
        // Toggled on each such child, so that one which is no longer first loses the class.
        child.toggleStyleClass('kawMBarChildFirstChild', child === first);
      }
      rm.renderControl(child);
    }
  },

  shouldAddIBarContext(): boolean {
    return false;
  },
};

function isMarkup(child: Control): boolean {
  return child.isA('kaw.ui.core.HTML');
}

export default ToolbarRenderer;
