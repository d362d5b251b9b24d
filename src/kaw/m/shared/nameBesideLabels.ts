import type { Control } from '../../ui/core/Control.ts';
import LabelEnablement from '../../ui/core/LabelEnablement.ts';
import type { AccessibilityValues } from '../../ui/core/rendering/accessibilityState.ts';

/**
 * For "labelledby": labels, as those of a form and the headers of a table, would take the place of what the
 * control itself says, as a status "Critical". So it is one of its own labels.
 */
function nameBesideLabels(
  control: Control & { getAriaLabelledBy(): string[] },
  id = control.getId(),
): AccessibilityValues[string] {
  const labels = [...LabelEnablement.getReferencingLabels(control), ...control.getAriaLabelledBy()];
  return labels.length > 0 && !labels.includes(id) ? { value: id, append: true } : undefined;
}

export default nameBesideLabels;
