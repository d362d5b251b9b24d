import type { Binding } from '../../model/Binding.ts';
import type { Context } from '../../model/Context.ts';
import type { Element as ControlElement } from '../Element.ts';

/** The entry whose values an element shows. While it goes on to another one, that is still the former. */
function shownContext(element: ControlElement, modelName?: string): Context | null | undefined {
  const model = element.getModel(modelName);
  const isOfModel = (binding: Binding | undefined) =>
    !!binding?.isRelative() && binding.getModel() === model;
  return Object.values(element.mBindingInfos)
    .flatMap(({ aBindings, binding }) => aBindings ?? [binding])
    .find(isOfModel)
    ?.getContext();
}

export default shownContext;
