/** Any control as one text, for rows that read out what they hold. */
import type { AccessibilityInfo, Control } from '../../ui/core/Control.ts';
import getText from '../shared/getText.ts';

const accessibilityText = {
  /** With `detectEmpty`, a control that has nothing to say is said to be empty. */
  ofControl(control?: Control | null, detectEmpty?: boolean, inColumnHeader?: boolean): string {
    // A missing or invisible control gives an empty text, which `detectEmpty` then turns into the
    // words for empty.
    const text = control?.getVisible() ? describe(control, !!inColumnHeader) : '';
    return text || (detectEmpty ? getText('CONTROL_EMPTY') : '');
  },

  infoOfElement(element?: Element | null): AccessibilityInfo | null {
    if (!element) {
      return null;
    }
    const texts: string[] = [];
    // Text nodes are read one by one and joined by a blank, so that "Total" and "5" in adjacent
    // elements become "Total 5" and not "Total5".
    const walker = document.createTreeWalker(element, NodeFilter.SHOW_TEXT);
    while (walker.nextNode()) {
      texts.push(walker.currentNode.nodeValue?.trim() ?? '');
    }
    return { description: texts.filter(Boolean).join(' ') };
  },
};

function describe(control: Control, inColumnHeader: boolean): string {
  // Controls that give no information of their own are read from their DOM. If they are not
  // rendered either, `info` is null and only a tooltip can remain.
  const info =
    control.getAccessibilityInfo() ?? accessibilityText.infoOfElement(control.getDomRef());
  const { type, description, required, enabled, editable, children = [] } = info ?? {};
  const parts = [
    type,
    description,
    required && getText(inColumnHeader ? 'CONTROL_IN_COLUMN_REQUIRED' : 'ELEMENT_REQUIRED'),
    enabled === false && getText('CONTROL_DISABLED'),
    editable === false && getText('CONTROL_READONLY'),
  ].filter(Boolean);

  const tooltip = control.getTooltip_AsString();
  // The tooltip is added only for controls without a type, and not if the text already contains
  // it.
  if (!type && tooltip && !parts.join(' ').includes(tooltip)) {
    parts.unshift(tooltip);
  }
  // Children go through `ofControl` again, so invisible ones drop out here too.
  parts.push(...children.map((child) => accessibilityText.ofControl(child)));
  return parts.filter(Boolean).join(' ').trim();
}

export default accessibilityText;
