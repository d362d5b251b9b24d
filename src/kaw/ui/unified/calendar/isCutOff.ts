/** Whether the text of an element is wider than its box. Unknown sizes are equal, so it then fits. */
function isCutOff(element: Element): boolean {
  return Math.abs(element.clientWidth - element.scrollWidth) > 1;
}

export default isCutOff;
