/** The element that holds the tooltip of a chart. It takes no room itself. */
function tooltipContainer(outer: Element): HTMLElement {
  const present = outer.querySelector<HTMLElement>('.v-m-tooltip-container');
  if (present) {
    return present;
  }
  const container = outer.appendChild(document.createElement('div'));
  container.className = 'v-m-tooltip-container';
  container.style.cssText = 'position:absolute;left:0px;top:0px;width:0px;height:0px';
  return container;
}

export default tooltipContainer;
