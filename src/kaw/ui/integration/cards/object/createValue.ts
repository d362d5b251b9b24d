import type { Label } from '../../../../m/Label.ts';
import type { Control } from '../../../core/Control.ts';
import applyManifestValues from '../../util/applyManifestValues.ts';
import type { ObjectContent } from '../ObjectContent.ts';
import createImage from './createImage.ts';
import indicatorItems from './indicatorItems.ts';
import inputItems from './inputItems.ts';
import listItems from './listItems.ts';
import type { ObjectItem } from './sections.ts';
import textItems from './textItems.ts';

type Creator = (item: ObjectItem, content: ObjectContent, label?: Label) => Control | undefined;

/** By the type of the item. Each asks for its controls when it runs, so a card loads only its own. */
const CREATORS = new Map<string | undefined, Creator>([
  ['link', textItems.link],
  ['email', textItems.email],
  ['phone', textItems.phone],
  ['NumericData', indicatorItems.numbers],
  ['Status', indicatorItems.status],
  ['RatingIndicator', indicatorItems.rating],
  ['IconGroup', listItems.icons],
  ['ButtonGroup', listItems.buttons],
  ['Image', createImage],
  ...Object.entries(inputItems),
]);

/** The control that shows the value of an item; none where the item has nothing to show. */
function createValue(item: ObjectItem, content: ObjectContent, label?: Label): Control | undefined {
  const control = (CREATORS.get(item.type) ?? textItems.text)(item, content, label);
  return control && applyManifestValues(control, { visible: item.visible, tooltip: item.tooltip });
}

export default createValue;
