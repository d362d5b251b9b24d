import Log from '../../../../base/Log.ts';
import URLListValidator from '../../../../base/security/URLListValidator.ts';
import type { ManagedObject } from '../../../../ui/base/ManagedObject.ts';

/**
 * Takes an address from outside. An empty or refused one changes nothing, unless the item stands for another article
 * now: that of the former one must not stay.
 */
function setAllowedUrl<Item extends ManagedObject>(
  item: Item,
  className: string,
  name: 'image' | 'link',
  url: string | null | undefined,
): Item {
  if (url && URLListValidator.validate(url)) {
    return item.setProperty(name, url);
  }
  if (url) {
    Log.error(`Invalid Url:'${url}'. Property '${name}' of ${className} not set`);
  }
  return item.isPropertyBeingUpdated(name) ? item.setProperty(name, null) : item;
}

export default setAllowedUrl;
