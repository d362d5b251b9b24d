import type { ManagedObject } from '../../base/ManagedObject.ts';
import type { Control } from '../Control.ts';
import type { Element as ControlElement } from '../Element.ts';
import type { RendererOutput } from './MarkupWriter.ts';
import RenderState from './RenderState.ts';

/** Writes the marks on the root element of a control, by which the document is traced back to it. */
function controlData(output: Pick<RendererOutput, 'attr'>, element: ControlElement): void {
  output.attr('data-kaw-ui', element.getId());
  if (element.isA('kaw.ui.core.Control') && !RenderState.canSkipRendering(element as Control)) {
    output.attr(RenderState.MARKER, '');
  }
  const { __slot } = element as { __slot?: string };
  if (__slot) {
    output.attr('slot', __slot);
  }
  for (const entry of element.getCustomData()) {
    const attribute = entry._checkWriteToDom(element);
    if (attribute) {
      output.attr(attribute.key.toLowerCase(), attribute.value);
    }
  }
  if (isDraggable(element)) {
    output.attr('draggable', 'true');
    output.attr('data-kaw-ui-draggable', 'true');
  }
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
