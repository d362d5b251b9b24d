/** Parts of a note as markup. What the user has written stays text, but for addresses, which are links. */
import encodeXML from '../../../../base/security/encodeXML.ts';
import URLListValidator from '../../../../base/security/URLListValidator.ts';
import getText from '../util/getText.ts';

interface LinkKind {
  test: RegExp;
  /** What stands before the word in the link's address. */
  scheme: string;
}

const LINKS: LinkKind[] = [
  { test: /^https?:\/\/[^/\s]+\S*$/i, scheme: '' },
  { test: /^www\.[^.\s]+\.\S+$/i, scheme: 'https://' },
  { test: /^[^\s@:/]+@[^\s@/]+\.[^\s@/.]+$/, scheme: 'mailto:' },
];

/** A word, perhaps an empty one, and the character that ends it. */
const WORDS = /([^\s<>]*)([\s<>]|$)/g;

const SENTENCE_ENDS = '.,;:!?)';

const CLASS = 'kawSuiteUiCommonsNoteTakerCard';

const noteMarkup = {
  body(text: string): string {
    return text.replace(WORDS, (_, word: string, end: string) => linkOf(word) + encodeXML(end));
  },

  tags(id: string, tags: string[]): string {
    const list = encodeXML([...tags].sort().join(' '));
    const content = list
      ? `${getText('NOTETAKERCARD_LABEL_TAGS_FULL')}: <span title="${list}">${list}</span>`
      : getText('NOTETAKERCARD_LABEL_TAGS_EMPTY');
    return `<div id="${id}" class="${CLASS}TagList">${content}</div>`;
  },

  /** Both thumbs at once say nothing. */
  rating(isUp: boolean, isDown: boolean, id?: string): string {
    const attributes = id ? [`id="${id}"`] : [];
    if (isUp !== isDown) {
      const title = getText(`NOTETAKERCARD_ICON_THUMB_${isUp ? 'UP' : 'DOWN'}_TOOLTIP`);
      attributes.push(`class="${CLASS}Thumb${isUp ? 'Up' : 'Down'}"`);
      attributes.push(`title="${title}"`, 'role="img"');
    }
    return `<div ${attributes.join(' ')}></div>`;
  },
};

/** The end of a sentence is no part of an address. */
function linkOf(word: string): string {
  let end = word.length;
  while (end > 0 && SENTENCE_ENDS.includes(word[end - 1])) {
    end -= 1;
  }
  const [address, rest] = [word.slice(0, end), word.slice(end)];
  const scheme = LINKS.find(({ test }) => test.test(address))?.scheme;
  if (scheme === undefined || !URLListValidator.validate(scheme + address)) {
    return encodeXML(word);
  }
  const text = encodeXML(address);
  const target = `href="${scheme}${text}" target="_blank" rel="noopener noreferrer"`;
  return `<a class="kawMLnk" ${target}>${text}</a>${rest}`;
}

export default noteMarkup;
