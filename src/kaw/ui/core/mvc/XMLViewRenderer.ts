/**
 * Writes the controls and the markup of an XML view. Its element is kept while its parent leaves it
 * out; then only the controls are written anew, aside, and put into their old places afterwards.
 */
import { Control } from '../Control.ts';
import InvisibleRenderer from '../InvisibleRenderer.ts';
import { RenderManager } from '../RenderManager.ts';
import PreservedContent from '../rendering/PreservedContent.ts';
import type { RendererInterface } from '../rendering/RendererInterface.ts';
import markup from '../xml/markup.ts';
import ViewRenderer from './ViewRenderer.ts';
import type { XMLView } from './XMLView.ts';

const { Dummy, Temporary } = RenderManager.RenderPrefixes;

const XMLViewRenderer = {
  apiVersion: 2,

  render(rm: RendererInterface, view: XMLView): void {
    if (view.isBound('content')) {
      open(rm, view, false);
      for (const control of view.getContent()) {
        rm.renderControl(control);
      }
      rm.close('div');
      return;
    }

    view._$oldContent = PreservedContent.findPreservedContent(view.getId());
    if (view._$oldContent.length > 0) {
      renderAside(rm, view, view._$oldContent[0]);
    } else if (view.isSubView()) {
      renderParsedContent(rm, view);
    } else {
      open(rm, view, !view.oAsyncState?.suppressPreserve);
      renderParsedContent(rm, view);
      rm.close('div');
    }
  },

  /** Puts the kept element in the place of what was written aside, with the new controls in it. */
  restore(view: XMLView): void {
    const old = view._$oldContent?.[0];
    const aside = document.getElementById(Temporary + view.getId());
    if (!old || !aside) {
      return;
    }
    for (const control of view.getContent()) {
      // an inner view that was kept too stands aside itself, until its own turn
      const element = findElement(aside, control) ?? findById(aside, Temporary + control.getId());
      const place = findById(old, Dummy + control.getId());
      if (element && place) {
        place.replaceWith(element);
      } else if (element) {
        // it is new, or was kept on its own: the next rendering finds its place
        old.append(element);
        view.invalidate();
      }
    }
    Object.assign(old.style, { width: view.getWidth() ?? '', height: view.getHeight() ?? '' });
    aside.replaceWith(old);
    view._$oldContent = undefined;
  },
};

export default XMLViewRenderer;

function open(rm: RendererInterface, view: XMLView, isPreserved: boolean): void {
  rm.openStart('div', view).class('kawUiView').class('kawUiXMLView');
  ViewRenderer.addDisplayClass(rm, view);
  if (isPreserved) {
    rm.attr('data-kaw-ui-preserve', view.getId());
  }
  rm.style('width', view.getWidth()).style('height', view.getHeight()).openEnd();
}

function renderParsedContent(rm: RendererInterface, view: XMLView): void {
  for (const entry of view._aParsedContent) {
    if (entry instanceof Control) {
      rm.renderControl(entry);
      if (entry.bOutput === false) {
        rm.openStart('div', Dummy + entry.getId())
          .class('kawUiHidden')
          .openEnd()
          .close('div');
      }
    } else if (Array.isArray(entry)) {
      markup.replay(rm, entry);
    }
  }
}

/** The notifier is the first to hear that the rendering is over, so the controls find their places. */
function renderAside(rm: RendererInterface, view: XMLView, old: Element): void {
  rm.openStart('div', Temporary + view.getId())
    .class('kawUiHidden')
    .openEnd();
  rm.renderControl(view._getAfterRenderingNotifier());
  for (const control of view.getContent()) {
    const dummy = { id: Dummy + control.getId(), className: 'kawUiHidden' };
    findElement(old, control)?.replaceWith(Object.assign(document.createElement('div'), dummy));
    rm.renderControl(control);
  }
  rm.close('div');
}

function findElement(root: Element, control: Control): Element | null {
  return (
    findById(root, control.getId()) ??
    findById(root, InvisibleRenderer.createInvisiblePlaceholderId(control))
  );
}

/** Ids of controls have nothing that needs escaping between quotes. */
function findById(root: Element, id: string): Element | null {
  return root.querySelector(`[id="${id}"]`);
}
