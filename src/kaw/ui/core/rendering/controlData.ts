import type { Control } from '../Control.ts';
import type { Element as ControlElement } from '../Element.ts';
import RenderState from './RenderState.ts';

/** The marks on the root element of a control, by which the document is traced back to it. */
function controlData(element: ControlElement): [name: string, value: string][] {
  const marks: [string, string][] = [['data-kaw-ui', element.getId()]];

  if (element.isA('kaw.ui.core.Control') && !RenderState.canSkipRendering(element as Control)) {
    marks.push([RenderState.MARKER, '']);
  }
  const { __slot } = element as { __slot?: string };
  if (__slot) {
    marks.push(['slot', __slot]);
  }
  for (const entry of element.getCustomData()) {
    const attribute = entry._checkWriteToDom(element);
    if (attribute) {
      marks.push([attribute.key.toLowerCase(), attribute.value]);
    }
  }
  if (isDraggable(element)) {
    marks.push(['draggable', 'true'], ['data-kaw-ui-draggable', 'true']);
  }
  return marks;
}

/** An element can be dragged by its own configuration or by that of its parent. */
function isDraggable(element: ControlElement): boolean {
  const parent = element.getParent() as Partial<ControlElement> | null;
  return [element, parent].some((owner) =>
    // biome-ignore lint/suspicious/noExplicitAny: asked for members that only some of them have
    (owner as any)?.getDragDropConfig?.().some((config: any) => config.isDraggable?.(element)),
  );
}

export default controlData;
