/** Tells the styles of a locale from patterns, in the formats of fields. */
import type { Style } from '../../ui/core/LocaleData.ts';

const STYLES = ['short', 'medium', 'long', 'full'];

const formatStyles = {
  isStyle(format: string): format is Style {
    return STYLES.includes(format);
  },

  /** The styles of date and time in "medium/short", or in one style for both. None for a pattern. */
  split(format: string): [date: Style, time: Style] | undefined {
    const [date, time = date, ...rest] = format.split('/');
    const isPair = formatStyles.isStyle(date) && formatStyles.isStyle(time) && !rest.length;
    return isPair ? [date, time] : undefined;
  },
};

export default formatStyles;
