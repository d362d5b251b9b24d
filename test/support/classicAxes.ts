/*
 * Builds a fixed axis style from a single ElementStyle, handed out both as the object and as its
 * string form.
 */
import type { AxisStyle } from '../../src/kaw/viz/classic/modules/axis/contract.ts';
import ElementStyle from '../../src/kaw/viz/classic/style/ElementStyle.ts';

/** One look for all texts of a classic axis. */
export function createAxisStyle(): AxisStyle {
  const label = new ElementStyle({
    fill: '#333333',
    'font-size': '12px',
    'font-weight': 'normal',
    'font-family': 'Open Sans',
  });
  const texts = { label, title: label, hiddenTitle: label };
  const styles = { ...texts, labelString: String(label), titleString: String(label) };
  // Both keys hold the same object, so a write through one shows in the other.
  return { realStyle: styles, defaultStyle: styles };
}
