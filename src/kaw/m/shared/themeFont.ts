import Parameters from '../../ui/core/theming/Parameters.ts';
import type { TextFont } from '../../ui/dom/Geometry.ts';
import library from '../library.ts';

const DEFAULT_SIZES = { Small: '0.75rem', Medium: '0.875rem', Large: '1rem' };

/** The font of the theme that is in force, to measure texts with. */
function themeFont(size: keyof typeof DEFAULT_SIZES, weight = 'normal'): TextFont {
  const rem = Number.parseFloat(Parameters.get(`kawMFont${size}Size`) || DEFAULT_SIZES[size]);
  return {
    size: `${rem * Number.parseFloat(library.BaseFontSize)}px`,
    family: Parameters.get('kawUiFontFamily') || 'Arial',
    weight,
  };
}

export default themeFont;
