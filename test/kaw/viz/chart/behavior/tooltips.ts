/** What the tests of tooltips share. */
import tooltip from '../../../../../src/kaw/viz/chart/metadata/properties/tooltip.ts';
import { PropertyManager } from '../../../../../src/kaw/viz/framework/property/PropertyManager.ts';

export function tooltipProperties(values: object = {}): PropertyManager {
  const properties = new PropertyManager();

  properties.add({ tooltip });
  properties.set({ tooltip: values });
  return properties;
}

/** The lines of the visible tooltip, their cells joined by a blank; null while there is none. */
export function tooltipLines(root: ParentNode = document): string[] | null {
  const popup = root.querySelector<HTMLElement>('.v-m-tooltip');
  if (popup?.style.visibility !== 'visible') {
    return null;
  }
  return Array.from(popup.querySelectorAll('tr, .v-footer-label'), (line) =>
    Array.from(line.childNodes, (cell) => cell.textContent).join(' '),
  );
}
