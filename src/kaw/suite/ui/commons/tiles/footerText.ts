import Localization from '../../../../base/i18n/Localization.ts';

/** The footer of a tile behind the unit of its value. From right to left, the unit comes last. */
function footerText(unit: string | null, footer: string | null): string {
  if (!unit) {
    return footer ?? '';
  }
  if (Localization.getRTL()) {
    return footer ? `${footer} ,${unit}` : unit;
  }
  return footer ? `${unit}, ${footer}` : unit;
}

export default footerText;
