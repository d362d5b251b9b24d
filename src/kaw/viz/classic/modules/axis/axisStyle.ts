/*
 * Looks up the real and the default style of an axis's title and labels, recolours them for one
 * drawing and adds their text forms. The order matters: copy, apply the axis colour, register the
 * fills, then write the strings.
 */
import ElementStyle from '../../style/ElementStyle.ts';
import type Manager from '../../style/Manager.ts';
import type { AxisProperties, AxisStyle } from './contract.ts';

const PARTS = { title: 'v-title', hiddenTitle: 'v-hidden-title', label: 'v-label' };

type Register = (color: string) => string;

/** The styles of an axis for one drawing. They are copies, whose colours are those of the chart's fills. */
function axisStyle(
  styles: Manager,
  { title, color }: AxisProperties,
  register: Register,
): AxisStyle {
  const [realStyle, defaultStyle] = [
    (name: string) => styles.query(name),
    (name: string) => styles.queryDefault(name),
  ].map((find) => {
    // Fills are overwritten below; the copy keeps those changes out of the style that the manager
    // returned.
    const copy = (name: string) => new ElementStyle({ ...find(name) });
    return {
      title: copy(PARTS.title),
      hiddenTitle: new ElementStyle({ ...styles.query(PARTS.hiddenTitle) }),
      label: copy(PARTS.label),
    };
  });

  if (title?.applyAxislineColor && color) {
    for (const { title: own, hiddenTitle } of [realStyle, defaultStyle]) {
      own.fill = color;
      hiddenTitle.fill = color;
    }
  }
  // Runs after the axis colour is set, so that colour is registered too. The real styles keep
  // their plain fills.
  for (const style of [defaultStyle.label, defaultStyle.title]) {
    style.fill = register(style.fill);
  }
  return { realStyle: withTexts(realStyle), defaultStyle: withTexts(defaultStyle) };
}

function withTexts(styles: Pick<AxisStyle['realStyle'], 'title' | 'hiddenTitle' | 'label'>) {
  return {
    ...styles,
    titleString: styles.title.toString(),
    labelString: styles.label.toString(),
  };
}

export default axisStyle;
