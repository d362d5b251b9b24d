import type { Platform } from '../../platform/index.ts';
import { customPropertiesOf, styleSheetOfFile } from '../styleSheets.ts';

const RULE = /([^{}]+)\{([^{}]+)\}/g;
const PAINT = /\b(fill|stroke):([^;]+)/g;

/**
 * The classic engine's pictures have its own colours, for which a page has the theme's by its style sheet.
 * A picture that stands alone gets them here, as attributes.
 */
export function paintInTheme({ window }: Platform, svg: string, theme: string): string {
  const picture = new window.DOMParser().parseFromString(svg, 'image/svg+xml').documentElement;
  const control = window.document.createElement('div');
  control.className = 'kawVizChart';
  control.append(picture);

  const parameters = customPropertiesOf(theme);
  const rules = styleSheetOfFile('kaw/viz/classic', theme) ?? '';
  // the selectors ask for the former colours, so all are matched before the first is replaced
  const paints = [...rules.matchAll(RULE)].flatMap(([, selector, declarations]) =>
    [...declarations.matchAll(PAINT)].map(([, name, value]) => ({
      name,
      value: value.replace(/var\(--([\w-]+)\)/g, (_, parameter) => parameters[parameter]),
      elements: [...control.querySelectorAll(selector)],
    })),
  );
  for (const { name, value, elements } of paints) {
    for (const element of elements) {
      element.setAttribute(name, value);
    }
  }
  return new window.XMLSerializer().serializeToString(picture);
}
