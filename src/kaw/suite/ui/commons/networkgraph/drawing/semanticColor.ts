/** A semantic colour is written as a class, any other as a declaration. */
import { DataType } from '../../../../../ui/base/DataType.ts';
import Parameters from '../../../../../ui/core/theming/Parameters.ts';
import library from '../../library.ts';
import Utils from '../Utils.ts';
import draw from './draw.ts';

const PARTS = {
  'background-color': 'BACKGROUND',
  'border-color': 'BORDER',
  color: 'TEXT',
  fill: 'FILL',
  stroke: 'STROKE',
} as const;

const semanticColor = {
  isName(color: string | null | undefined): color is string {
    return !!color && Object.hasOwn(library.SemanticColorType, color);
  },

  /** A semantic colour as it is, or the CSS colour that the text is or that the theme has by this name. */
  resolve(color: string | null | undefined): string {
    if (!color || semanticColor.isName(color)) {
      return color ?? '';
    }
    const ofTheme: string | undefined = Parameters.get(color);
    return ofTheme ?? (DataType.getType('kaw.ui.core.CSSColor')?.isValid(color) ? color : '');
  },

  /** Empty for any other colour. */
  toClass(part: keyof typeof Utils.SEMANTIC_CLASS_NAME, color: string): string {
    return semanticColor.isName(color) ? Utils.SEMANTIC_CLASS_NAME[part] + color : '';
  },

  /** Gives the element the colour. The class of a semantic one stays when another takes its place. */
  paint(element: Element | null, property: keyof typeof PARTS, color: string): void {
    const isName = semanticColor.isName(color);
    if (isName) {
      element?.classList.add(semanticColor.toClass(PARTS[property], color));
    }
    // a declaration would hide the colour of the class
    (element as HTMLElement | null)?.style.setProperty(property, isName ? '' : color);
  },

  /** Empty for a semantic colour. */
  toStyle(property: string, color: string): string {
    return semanticColor.isName(color) ? '' : draw.styleText({ [property]: color });
  },
};

export default semanticColor;
