import type { ManagedObject } from '../../base/ManagedObject.ts';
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
  return isDraggedBy(element, element) || isDraggedBy(element.getParent(), element);
}

function isDraggedBy(owner: ManagedObject | null, element: ControlElement): boolean {
  const configs = (owner as Partial<ControlElement> | null)?.getDragDropConfig?.();
  // biome-ignore lint/suspicious/noExplicitAny: asked for a member that only some of them have
  return !!configs?.length && configs.some((config: any) => config.isDraggable?.(element));
}

export default controlData;
