/*
 * Writes one posting as an option in the list box of its account: a colour bar, the amount as
 * title, and the properties as child controls. The state comes from the item and from highlight,
 * whose marks decide both the extra classes and aria-selected. When the choice changes later,
 * highlight.show changes the same classes and the same attribute on the drawn element, so the two
 * have to agree.
 */
import cssTypes from '../../../../ui/core/cssTypes.ts';
import type { RendererInterface } from '../../../../ui/core/rendering/RendererInterface.ts';
import Parameters from '../../../../ui/core/theming/Parameters.ts';
import library from '../library.ts';
import highlight from './highlight.ts';
import type { TAccountItem } from './TAccountItem.ts';

const CLASS = 'kawSuiteUiCommonsAccount';

const TAccountItemRenderer = {
  apiVersion: 2,

  render(rm: RendererInterface, item: TAccountItem): void {
    const amount = item._getAmountText();
    const marks = highlight.classesOf(item);
    rm.openStart('div', item).class(`${CLASS}Item`).attr('tabindex', '0').attr('role', 'option');
    // An item without a place is written as Right, and the position attributes below are left out.
    rm.class(`${CLASS}Item${item._place?.isDebit ? 'Left' : 'Right'}`);
    for (const mark of marks) {
      rm.class(mark);
    }
    if (item.getGroup()) {
      rm.attr('group', item.getGroup());
    }
    rm.attr('aria-selected', String(marks.length > 0)).attr(
      'aria-label',
      item._getAriaLabel(amount),
    );
    if (item._place) {
      // Positions count from 1 here: index 0 of 3 items is written as 1 of 3.
      rm.attr('aria-posinset', item._place.index + 1).attr('aria-setsize', item._place.size);
    }
    rm.openEnd();
    writeBar(rm, item.getColor());
    rm.openStart('div', item.getId('content')).class(`${CLASS}Content`).openEnd();
    rm.openStart('div').class(`${CLASS}ItemTitleWrapper`).openEnd();
    rm.openStart('span')
      .class(`${CLASS}ItemTitle`)
      .openEnd()
      .text(amount)
      .close('span')
      .close('div');
    rm.openStart('div').class(`${CLASS}ItemProperties`).openEnd();
    for (const property of item.getProperties()) {
      rm.renderControl(property);
    }
    rm.close('div').close('div').close('div');
  },
};

export default TAccountItemRenderer;

function writeBar(rm: RendererInterface, color: string | null): void {
  rm.openStart('div').class(`${CLASS}ColorBar`);
  // Names of semantic colours are tried first, then CSS colours, then theme parameters. A value
  // that is none of these leaves the bar without a colour. Asking for own keys keeps inherited
  // names such as toString from matching.
  if (color && Object.hasOwn(library.SemanticColorType, color)) {
    rm.class(`backgroundSemanticColor${color}`);
  } else if (color) {
    const value: string | undefined = cssTypes.isColor(color) ? color : Parameters.get(color);
    if (value && cssTypes.isColor(value)) {
      rm.style('background-color', value);
    }
  }
  rm.openEnd().close('div');
}
