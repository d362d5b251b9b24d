import type { Control } from '../../../../ui/core/Control.ts';

interface Describing extends Control {
  getAltText?(): string;
}

/** What screen readers say for a content: its own words, which may be none, else its tooltip. */
function altTextOf(content: Describing | null | undefined): string | undefined {
  return content?.getAltText ? content.getAltText() : content?.getTooltip_AsString() || undefined;
}

export default altTextOf;
