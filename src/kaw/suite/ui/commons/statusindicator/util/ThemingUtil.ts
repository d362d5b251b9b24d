import { DataType } from '../../../../../ui/base/DataType.ts';
import cssTypes from '../../../../../ui/core/cssTypes.ts';
import Parameters from '../../../../../ui/core/theming/Parameters.ts';
import library from '../../library.ts';

/** Names that themes give colours. */
const BY_MEANING: Readonly<Record<string, string>> = {
  Good: 'kawPositiveColor',
  Error: 'kawNegativeColor',
  Critical: 'kawCriticalColor',
  Neutral: 'kawNeutralColor',
};

const ThemingUtil = {
  /** A colour for style sheets, or a name for which there is a class. Nothing for an unknown one. */
  resolveColor(color: string | null | undefined): string | undefined {
    if (!color || cssTypes.isColor(color)) {
      return color ?? undefined;
    }
    if (Object.hasOwn(BY_MEANING, color)) {
      return Parameters.get(BY_MEANING[color]) || color;
    }
    return ThemingUtil.isSemantic(color) ? color : Parameters.get(color) || undefined;
  },

  isSemantic: (color: string): boolean => Object.hasOwn(library.SemanticColorType, color),

  /** Null stands for no colour. */
  check(color: string | null | undefined, property: string): string | null {
    const value = color ?? null;
    const isValid =
      value === null ||
      ThemingUtil.isSemantic(value) ||
      DataType.getType('kaw.m.ValueCSSColor')!.isValid(value);
    if (!isValid) {
      throw new Error(`Value ${value} is not valid for property "${property}"`);
    }
    return value;
  },
};

export default ThemingUtil;
