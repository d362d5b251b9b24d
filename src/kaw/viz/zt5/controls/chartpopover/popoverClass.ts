/** The style classes of parts of the chart popover, by the ends of their names. */
function popoverClass(...parts: string[]): string {
  return parts.map((part) => `viz-controls-chartPopover-${part}`).join(' ');
}

export default popoverClass;
