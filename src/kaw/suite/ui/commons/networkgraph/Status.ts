import '../library.ts';
import { declareClass } from '../../../../ui/base/declareClass.ts';
import type { Arguments } from '../../../../ui/base/declared.ts';
import { Element } from '../../../../ui/core/Element.ts';

/** A semantic colour, a parameter of the theme, or a CSS colour. */
const color = { type: 'string', group: 'Appearance' };

/** A status that the application defines. Elements name it by its key, and take its colours. */
export class Status extends Element {
  static {
    declareClass(this, 'kaw.suite.ui.commons.networkgraph.Status', {
      metadata: {
        library: 'kaw.suite.ui.commons',
        properties: {
          key: { type: 'string', group: 'Data' },
          /** Names the status in the legend and to screen readers. */
          title: { type: 'string', group: 'Data' },
          backgroundColor: color,
          borderColor: color,
          contentColor: color,
          /** Of the title of a box, which stands on the background colour. */
          headerContentColor: color,
          hoverBackgroundColor: color,
          hoverBorderColor: color,
          hoverContentColor: color,
          selectedBackgroundColor: color,
          selectedBorderColor: color,
          selectedContentColor: color,
          /** The focus ring gets the colour of the content, which is seen on the background. */
          useFocusColorAsContentColor: {
            type: 'boolean',
            group: 'Appearance',
            defaultValue: false,
          },
          /** These two count for the boxes of groups. */
          borderWidth: { type: 'kaw.ui.core.CSSSize', group: 'Appearance' },
          borderStyle: { type: 'string', group: 'Appearance' },
        },
      },
    });
  }

  constructor(...args: Arguments<Status>) {
    super(...args);
  }
}
export default Status;
