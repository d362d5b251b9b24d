/*
 * Draws the remove button, the arrow back, three panels and the arrow onward. Which panel is in
 * the centre and what each one holds comes from the collection, as does whether an arrow may be
 * used. The panels keep their ids and places in the document; a shift only changes their classes.
 */
import writeTooltip from '../../../m/shared/writeTooltip.ts';
import type { RendererInterface } from '../../../ui/core/rendering/RendererInterface.ts';
import type { ThingCollection } from './ThingCollection.ts';
import getText from './util/getText.ts';

const ThingCollectionRenderer = {
  apiVersion: 2,

  render(rm: RendererInterface, collection: ThingCollection): void {
    rm.openStart('div', collection).class('kawSuiteTc');
    rm.style('width', collection.getWidth()).style('height', collection.getHeight());
    rm.style('min-width', collection.getMinWidth()).style('min-height', collection.getMinHeight());
    writeTooltip(rm, collection);
    rm.openEnd();
    // in an element of its own, lest its coming and going move the panels in the document and stop them
    rm.openStart('div').class('kawSuiteTcRemove').openEnd();
    rm.renderControl(collection.getAggregation('_removeButton')).close('div');

    renderArrow(rm, collection, 'Prev', !collection._isShiftPrevForbidden());
    rm.openStart('div', collection.getId('container')).class('kawSuiteTcContainer');
    rm.attr('tabindex', 0);
    rm.accessibilityState({ role: 'list', live: 'assertive', disabled: false }).openEnd();
    ['first', 'second', 'third'].forEach((suffix, index) => {
      // With panel 2 in the centre, panel 0 gets (0 - 2 + 3) % 3 = 1 and is Next, while panel 1
      // gets 2 and is Prev.
      const role = collection._getRole(index);
      rm.openStart('div', collection.getId(suffix)).class(`kawSuiteTc${role}`);
      // Marks the side panels only, as the item that was removed is on its way to one of them.
      rm.class(collection._isRemoving && role !== 'Center' ? 'kawSuiteTcRemoved' : '');
      rm.attr('role', 'listitem')
        .attr('aria-hidden', role !== 'Center')
        .openEnd();
      rm.renderControl(collection._panels[index]).close('div');
    });
    rm.close('div');
    renderArrow(rm, collection, 'Next', !collection._isShiftNextForbidden());
    rm.close('div');
  },
};

export default ThingCollectionRenderer;

function renderArrow(
  rm: RendererInterface,
  collection: ThingCollection,
  side: 'Prev' | 'Next',
  isActive: boolean,
): void {
  const key = side === 'Prev' ? 'PREVIOUS' : 'NEXT';
  // The collection compares the target of a tap with these ids, nav-prev and nav-next.
  rm.openStart('nav', collection.getId(`nav-${side.toLowerCase()}`)).class(`kawSuiteTcNav${side}`);
  // An arrow that leads nowhere stays in the document, without its class and title.
  rm.class(isActive ? `kawSuiteTcNav${side}Arrow` : '');
  rm.attr('title', isActive ? getText(`THINGCOLLECTION_BUTTON_${key}_TOOLTIP`) : '');
  rm.openEnd().close('nav');
}
