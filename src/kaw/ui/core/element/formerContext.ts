import type { Context } from '../../model/Context.ts';
import type { Element } from '../Element.ts';

/** What an element has shown until now: one within it has not heard of anything else yet. */
function formerContext(
  element: Element,
  inner: Element,
  modelName?: string,
): Context | null | undefined {
  const parent = inner.getParent() as Element | null;
  return !parent || parent === element
    ? inner.oPropagatedProperties.oBindingContexts[String(modelName)]
    : formerContext(element, parent, modelName);
}

export default formerContext;
