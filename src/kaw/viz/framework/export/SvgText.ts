import escapeRegExp from '../../../base/strings/escapeRegExp.ts';
import guid from '../common/util/guid.ts';

const XLINK = 'http://www.w3.org/1999/xlink';

/** The steps that make serialized SVG fit to stand alone, or beside other exported charts. */
const SvgText = {
  /** What is exported where there is nothing to export. */
  EMPTY: '<svg xmlns="http://www.w3.org/2000/svg" width="100%" height="100%"/>',

  /** Gives each clip path a new id, where it is defined and referred to. Labels are left alone. */
  renewClipPathIds(text: string, ids: readonly string[]): string {
    const renewed = new Map(ids.filter(Boolean).map((id) => [id, `clipPath-${guid()}`]));
    if (renewed.size === 0) {
      return text;
    }
    const anyId = [...renewed.keys()].map(escapeRegExp).join('|');
    const uses = new RegExp(`(\\sid="|href="#|url\\((?:&quot;|')?#)(${anyId})(?=["')&])`, 'g');

    return text.replace(/<(?:[^>"]|"[^"]*")*>/g, (tag) =>
      tag.replace(uses, (_, before, id) => before + renewed.get(id)),
    );
  },

  /** Removes the prefixes that a serializer has made up for the root's attributes. */
  cleanRootTag(text: string): string {
    return text.replace(/^(?:[^>"]|"[^"]*")*/, (tag) =>
      tag.replace(/\s[^\s="]+(?:="[^"]*")?/g, (attribute) =>
        attribute.replace(/^(\s)\w+:(\w+:\w+)/, '$1$2').replace(/^\s[^="]*:NS[\s\S]*/, ''),
      ),
    );
  },

  declareXLink(text: string): string {
    return /^[^>]*xmlns:xlink/.test(text)
      ? text
      : text.replace(/svg/i, `$& xmlns:xlink="${XLINK}"`);
  },

  /** Blurs and merges are beyond many programs that read SVG. */
  removeFilterEffects(text: string): string {
    return text.replace(/<feMerge>.*?<\/feMerge>/g, '').replace(/<feGaussianBlur[^()/>]*\/>/g, '');
  },
};

export default SvgText;
