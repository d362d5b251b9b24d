import type { Binding } from '../../model/Binding.ts';
import type { Context } from '../../model/Context.ts';
import type { Element as ControlElement } from '../Element.ts';

/** Some models know what the user has deleted, or from what a link has just moved on. */
type ShownContext = Context & { isDeleted?(): boolean; isBeingLeft?(): boolean };

/** The entry whose values an element shows. While it goes on to another one, that is still the former. */
function shownContext(
  element: ControlElement,
  modelName?: string,
): ShownContext | null | undefined {
  const model = element.getModel(modelName);
  const isOfModel = (binding: Binding | undefined) =>
    !!binding?.isRelative() && binding.getModel() === model;
  const binding = Object.values(element.mBindingInfos)
    .flatMap(({ aBindings, binding }) => aBindings ?? [binding])
    .find(isOfModel);
  return binding?.getContext() ?? element.getBindingContext(modelName);
}

export default shownContext;
