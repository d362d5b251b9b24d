import type { Element } from '../../core/Element.ts';

/** The label of a row comes first among those of each field there. */
export default function nameByLabel(
  label: Element | null | undefined,
  field: Element,
  state: { labelledby?: unknown },
): void {
  if (label && label !== field && field.getMetadata().getAssociation('ariaLabelledBy')) {
    const ids = state.labelledby ? String(state.labelledby).split(' ') : [];
    state.labelledby = (ids.includes(label.getId()) ? ids : [label.getId(), ...ids]).join(' ');
  }
}
