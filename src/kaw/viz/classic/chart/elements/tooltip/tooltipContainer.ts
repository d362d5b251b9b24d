/** It takes no room itself. Charts run from left to right on every page, and so do their tooltips. */
const STYLE = 'position:absolute;left:0px;top:0px;width:0px;height:0px;direction:ltr';

/** The element that holds the tooltip of a chart. */
function tooltipContainer(outer: Element): HTMLElement {
  const present = outer.querySelector<HTMLElement>('.v-m-tooltip-container');
  if (present) {
    return present;
  }
  const container = outer.appendChild(document.createElement('div'));
  container.className = 'v-m-tooltip-container';
  container.style.cssText = STYLE;
  return container;
}

export default tooltipContainer;
