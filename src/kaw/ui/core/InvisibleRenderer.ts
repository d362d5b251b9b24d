/*
 * Writes and finds placeholders by an id derived from the control's own, so both sides have to
 * build it with the same method.
 */
import type { Element as ControlElement } from './Element.ts';
import type { RendererInterface } from './rendering/RendererInterface.ts';

const PlaceholderPrefix = 'kaw-ui-invisible-';

/**
 * Renders an invisible control as an empty element, which keeps the control's place until it becomes
 * visible.
 */
const InvisibleRenderer = {
  apiVersion: 2,

  PlaceholderPrefix,

  // For a control "save" this gives "kaw-ui-invisible-save", so a search for "save" itself doesn't
  // hit the placeholder.
  createInvisiblePlaceholderId(element: ControlElement): string {
    return PlaceholderPrefix + element.getId();
  },

  getDomRef(element: ControlElement): HTMLElement | null {
    return document.getElementById(InvisibleRenderer.createInvisiblePlaceholderId(element));
  },

  // Pass another tag where a span may not stand, such as "li" in a list.
  render(rm: RendererInterface, element: ControlElement, tagName = 'span'): void {
    const id = InvisibleRenderer.createInvisiblePlaceholderId(element);
    rm.openStart(tagName, id);
    rm.attr('data-kaw-ui', id);
    rm.attr('aria-hidden', 'true');
    rm.class('kawUiHiddenPlaceholder');
    rm.openEnd(true);
    rm.close(tagName);
  },
};

export default InvisibleRenderer;
