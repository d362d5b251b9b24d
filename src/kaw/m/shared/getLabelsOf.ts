import { Control } from '../../ui/core/Control.ts';
import { Element } from '../../ui/core/Element.ts';
import LabelEnablement from '../../ui/core/LabelEnablement.ts';

/** The labels that a field names, then those that name the field; each once. */
function getLabelsOf(field: Control & { getAriaLabelledBy(): string[] }): Control[] {
  const ids = new Set([
    ...field.getAriaLabelledBy(),
    ...LabelEnablement.getReferencingLabels(field),
  ]);
  return [...ids]
    .map((id) => Element.getElementById(id))
    .filter((label) => label instanceof Control);
}

export default getLabelsOf;
