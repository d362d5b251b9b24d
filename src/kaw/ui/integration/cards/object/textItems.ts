/** The items of an object card that show a text, which may lead somewhere. */
import isSafeUrl from '../../../../base/security/isSafeUrl.ts';
import toWellFormed from '../../../../base/strings/toWellFormed.ts';
import { HBox } from '../../../../m/HBox.ts';
import type { Label } from '../../../../m/Label.ts';
import type { Link } from '../../../../m/Link.ts';
import { Text } from '../../../../m/Text.ts';
import applyManifestValues from '../../util/applyManifestValues.ts';
import BindingHelper from '../../util/BindingHelper.ts';
import cardLog from '../../util/cardLog.ts';
import type { ObjectContent } from '../ObjectContent.ts';
import type { ObjectItem } from './sections.ts';

const textItems = {
  /** With actions it is a link. */
  text(item: ObjectItem, content: ObjectContent, label?: Label): Text | HBox | undefined {
    const { value, maxLines, actions } = item;
    // Null, undefined and the empty string give no control at all, while 0 and false are values
    // like others and get one.
    if ((value ?? '') === '') {
      return undefined;
    }
    // An empty list of actions is still a list, so it makes a link too.
    if (!actions) {
      return applyManifestValues(new Text(), { text: value, maxLines });
    }

    const link = createLink(item);
    if (label) {
      link.addAriaLabelledBy(label);
    } else {
      cardLog.warning('Missing label for Object group item with actions.');
    }
    content._attachItemActions(link, actions);
    // by itself the link could be pressed across the whole column
    return new HBox({ renderType: 'Bare', items: [link] });
  },

  link(item: ObjectItem): Link {
    // An address that is missing or fails `isSafeUrl` turns into an empty `href`, while the text
    // of the link stays.
    const toHref = (url: unknown) => (url && isSafeUrl(url) ? url : '');
    // Without a `url` the value is both the text and the address.
    const link = createAddressLink(item, [item.url || item.value], toHref);
    return applyManifestValues(link, { target: item.target || '_blank' });
  },

  email: (item: ObjectItem) => createAddressLink(item, [item.value, item.emailSubject], toMailUrl),

  phone: (item: ObjectItem) => createAddressLink(item, [item.value], (n) => `tel:${n ?? ''}`),
};

export default textItems;

function createLink({ value, tooltip }: ObjectItem): Link {
  return applyManifestValues(new (kaw.ui.requireSync('kaw/m/Link'))(), { text: value, tooltip });
}

/**
 * The common way of `link`, `email` and `phone`: `createLink` sets text and tooltip, and `toHref`
 * makes the `href` from the parts, which it gets in the order of the list.
 */
function createAddressLink(
  item: ObjectItem,
  parts: unknown[],
  toHref: (...parts: unknown[]) => unknown,
): Link {
  cardLog.warning(
    `Usage of Object Group Item property 'type' with value '${item.type}' is deprecated. Use Card Actions for navigation instead.`,
  );
  const href = BindingHelper.formattedProperty(parts, toHref);
  return applyManifestValues(createLink(item), { href });
}

/** Neither part can add a field to the mail. */
function toMailUrl(address: unknown, subject: unknown): string {
  // The percent sign is escaped as well, so that an escape in the address stays text: `a%26b`
  // becomes `a%2526b`, and `a?cc=b` becomes `a%3Fcc=b`.
  const recipient = String(address ?? '').replace(/[%?&#\s]/g, encodeURIComponent);
  // `encodeURIComponent` throws on a lone surrogate, hence `toWellFormed` before it. An empty
  // subject leaves out the whole query.
  return `mailto:${recipient}${subject ? `?subject=${encodeURIComponent(toWellFormed(String(subject)))}` : ''}`;
}
