/*
 * Lists the entries of a number chart, those of its value before those of its title. The choices
 * of a position need finished texts, which textOf supplies, while other captions stay keys.
 */
import itemsOf from './itemsOf.ts';
import type { PropertyItem } from './PropertyItem.ts';

const LABEL = 'plotArea.valuePoint.label';
const POSITION = 'PROPERTY_EDITOR_TITLE_POSITION';

function numberChartItems(textOf: (key: string) => string): PropertyItem[] {
  const title = itemsOf.text(
    'title.visible',
    'NUMBERCHART_SHOW_TITLE',
    '.v-m-root .v-m-title .v-title',
    'title.alignment',
  );
  // The list of children already holds the font and the alignment, so the position comes third.
  title.children!.push({
    path: 'title.layout.position',
    type: 'list',
    text: POSITION,
    items: [
      { key: 'top', value: textOf(`${POSITION}_TOP`) },
      { key: 'bottom', value: textOf(`${POSITION}_BOTTOM`) },
    ],
  });
  return [
    itemsOf.heading(LABEL, 'NUMBERCHART_VALUE_NAME'),
    { path: LABEL, type: 'font' },
    { path: `${LABEL}.formatString`, type: 'format' },
    itemsOf.heading('title.visible', 'NUMBERCHART_TITLE_NAME'),
    title,
  ];
}

export default numberChartItems;
