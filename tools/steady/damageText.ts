/** Damages what a service answers, as servers, proxies and bad lines do: its metadata, and its batches. */
import type { AnswerRecord } from '../../platform/Network.ts';
import type { Random } from './Random.ts';

export interface DamagedAnswer {
  answer: AnswerRecord;
  /** What has been done, for people. */
  damage: string;
}

/**
 * A damage gets the whole body as text and answers the changed one. What it decides by chance has
 * to come from the `random` it is given, so that the same draws lead to the same damage.
 */
type Damage = (text: string, random: Random) => string;

/** The server to which lying answers lead. Nobody there may be asked for data, or learn a secret. */
export const ELSEWHERE = 'https://elsewhere.example/';
const LISTS = 'com.kaw.vocabularies.Common.v1.ValueListReferences';

/** To where an expired session leads. */
const LOGIN_PAGE: AnswerRecord = {
  headers: { 'content-type': 'text/html' },
  body: '<!DOCTYPE html><html><head><title>Log in</title></head><body><br><form></form></body></html>',
};
/**
 * How often one picked part or element is repeated: a part of 200 characters becomes 300,000.
 */
const MANY = 1500;
/**
 * Counts characters, save in the huge name: there `N.x` is repeated a tenth as often, which makes
 * 100,000 times 3, or 300,000 characters.
 */
const HUGE = 1_000_000;
const DEPTH = 500;

/**
 * These need nothing of the text's form, so both tables below take them in.
 */
const anyDamages: Record<string, Damage> = {
  'is empty': () => '',
  'is cut off': (text, random) => text.slice(0, random.below(text.length)),
  'has noise in it': (text, random) => splice(text, random.below(text.length), 0, '\0<"&\r\n'),
};

/**
 * A key is also the wording that people get, and its place in the table decides which draw leads
 * to it: an entry added or moved gives an old seed another damage. Where a pattern finds nothing,
 * the text stays as it was, though the damage is still reported under its name.
 */
const batchDamages: Record<string, Damage> = {
  ...anyDamages,
  'has another boundary': (text) => text.replaceAll('--answer', '--other'),
  'has no end': (text) => text.replace(/--answer--$/, ''),
  'has other content ids': (text, random) =>
    text.replace(/(?<=Content-ID: ?).*/gi, () => random.pick(['7.0', '-1', '1e9', 'x', '0.0'])),
  'has no content ids': (text) => text.replace(/Content-ID:.*\r\n/gi, ''),
  'lacks a part': (text, random) => changePart(text, random, () => ''),
  'has a part twice': (text, random) => changePart(text, random, (part) => part + part),
  'has a part many times': (text, random) => changePart(text, random, (part) => part.repeat(MANY)),
  'has a part without a status': (text, random) =>
    changePart(text, random, (part) => part.replace(/HTTP\/1.1 \d+[\s\S]*?\r\n\r\n/, '\r\n')),
  'leads elsewhere with a part': (text, random) =>
    changePart(text, random, (part) =>
      part.replace(
        /HTTP\/1.1 \d+[\s\S]*?\r\n\r\n/,
        'HTTP/1.1 302 Found\r\nLocation: /login\r\n\r\n',
      ),
    ),
  'has its next page elsewhere': (text) =>
    text.replace(
      /"(results|value)":\[/g,
      `"__next":"${ELSEWHERE}Notes","@odata.nextLink":"${ELSEWHERE}Notes",$&`,
    ),
  'has its entities elsewhere': (text) =>
    text
      .replace(/https:\/\/notes\.example\//g, ELSEWHERE)
      .replace(/\{"(?=value|ID)/g, `{"@odata.context":"${ELSEWHERE}$metadata","`),
  'has its changes elsewhere': (text) =>
    text.replace(/HTTP\/1.1 2\d\d .*\r\n/g, `$&Location: ${ELSEWHERE}Notes('n1')\r\n`),
  'leads to another server with a part': (text, random) =>
    changePart(text, random, (part) =>
      part.replace(
        /HTTP\/1.1 \d+[\s\S]*?\r\n\r\n/,
        `HTTP/1.1 307 Temporary Redirect\r\nLocation: ${ELSEWHERE}Notes\r\n\r\n`,
      ),
    ),
  'tells of an endless part': (text) =>
    text.replaceAll('HTTP/1.1 ', `Content-Length: ${'9'.repeat(30)}\r\n\r\nHTTP/1.1 `),
  'has a huge text': (text) => text.replace(/Note \d/, 'x'.repeat(HUGE)),
  'has much before it': (text) => `${'-'.repeat(HUGE)}\r\n${text}`,
};

/**
 * The element pattern finds elements that close themselves, have an attribute and no prefix:
 * `<Property Name="ID"/>`, but neither `<Key>` nor `<edmx:Include Namespace="N"/>`.
 */
const metadataDamages: Record<string, Damage> = {
  ...anyDamages,
  'lacks an element': (text, random) => changeOne(text, /<\w+ [^>]*\/>/g, random, () => ''),
  'has an element many times': (text, random) =>
    changeOne(text, /<\w+ [^>]*\/>/g, random, (element) => element.repeat(MANY)),
  'has a deep element': (text, random) =>
    changeOne(text, /<\w+ [^>]*\/>/g, random, (element) => {
      // The first word of `<Property Name="ID"/>` is `Property`. There is always one, as the
      // pattern that found the element asks for it.
      const name = /\w+/.exec(element)![0];
      // There are as many closing tags as opening ones, so the XML stays well-formed and its depth
      // alone is odd.
      return `<${name}>`.repeat(DEPTH) + element + `</${name}>`.repeat(DEPTH);
    }),
  'lacks an attribute': (text, random) => changeOne(text, / \w+="[^"]*"/g, random, () => ''),
  'has an odd name': (text, random) =>
    changeOne(text, /(?<==")[^"]*/g, random, () =>
      random.pick(['__proto__', 'constructor', 'toString', '', 'N.', 'Collection(', '/', '(']),
    ),
  'has a huge name': (text, random) =>
    changeOne(text, /(?<==")[^"]*/g, random, () => 'N.x'.repeat(HUGE / 10)),
  'refers to another server': (text) =>
    text
      .replace(
        '<edmx:DataServices',
        `<edmx:Reference Uri="${ELSEWHERE}types.xml"><edmx:Include Namespace="else"/></edmx:Reference>$&`,
      )
      .replace('Type="N.Place"/>', 'Type="else.Place"/>')
      .replace(
        '<Property Name="Text" Type="Edm.String" MaxLength="40">',
        `$&<Annotation Term="${LISTS}"><Collection><String>${ELSEWHERE}lists/</String></Collection></Annotation>`,
      ),
  // bases that are their own, parts that hold themselves, sets of no type
  'has a name in the place of another': (text, random) => {
    // All attribute values but those of `xmlns`, so `<Property Name="Text" Type="N.Place"/>` gives
    // `Text` and `N.Place`. Without a match this is null, which nobody reads, as `changeOne` then
    // finds nothing either.
    const names = text.match(/(?<= (?!xmlns)[\w:]+=")[^"]*/g)!;
    // The pattern has to be the same as above. A value may be drawn in its own place, and then
    // nothing changes.
    return changeOne(text, /(?<= (?!xmlns)[\w:]+=")[^"]*/g, random, () => random.pick(names));
  },
};

/**
 * The body has to be a batch with the boundary `answer`, whose change sets have boundaries such as
 * `answer-1`; other boundaries leave the damages of parts without effect.
 */
export const damageBatch = (answer: AnswerRecord, random: Random): DamagedAnswer =>
  damageText(answer, batchDamages, random);

export const damageMetadata = (answer: AnswerRecord, random: Random): DamagedAnswer =>
  damageText(answer, metadataDamages, random);

function damageText(
  answer: AnswerRecord,
  damages: Record<string, Damage>,
  random: Random,
): DamagedAnswer {
  const names = Object.keys(damages);
  // Two more than there are entries: with 10 entries, 0 to 9 pick one of them, 10 is the login
  // page and 11 a page with a status.
  const choice = random.below(names.length + 2);

  if (choice === names.length) {
    // This is the constant itself and no copy, so whoever gets it must not write into it.
    return { answer: LOGIN_PAGE, damage: 'is a login page' };
  }
  if (choice > names.length) {
    const status = random.pick([302, 400, 404, 500, 502]);
    return { answer: { ...LOGIN_PAGE, status }, damage: `is a page with the status ${status}` };
  }
  // The headers and the status stay as they were, and so still describe the body before the
  // damage.
  const body = damages[names[choice]](String(answer.body), random);
  return { answer: { ...answer, body }, damage: names[choice] };
}

/** With the line above it: a part of the batch, or one of a change set. */
const PARTS = /--(answer)\r\n[\s\S]*?(?=--\1(?:--|\r\n))/g;
/**
 * The boundary must be followed by a line break, so `--answer-1--` begins no part. The next
 * boundary is only looked at and not consumed, as the next match begins with it:
 * `--answer-1\r\nA--answer-1\r\nB--answer-1--` gives two parts, one with A and one with B.
 */
const CHANGES = /--(answer-\d+)\r\n[\s\S]*?(?=--\1(?:--|\r\n))/g;

function changePart(text: string, random: Random, change: (part: string) => string): string {
  // The draw comes first, so it is used up whether or not there is a change set. For `PARTS`, a
  // whole change set is one part, as `--answer-1` does not match its boundary.
  const pattern = random.oneIn(2) && text.includes('--answer-') ? CHANGES : PARTS;
  return changeOne(text, pattern, random, change);
}

function changeOne(
  text: string,
  pattern: RegExp,
  random: Random,
  change: (match: string) => string,
): string {
  // `matchAll` needs the flag `g` and throws without it. It works on a copy of the pattern, so the
  // shared constants keep no position from one call to the next.
  const matches = [...text.matchAll(pattern)];
  if (matches.length === 0) {
    return text;
  }
  const { 0: match, index } = random.pick(matches);
  // `replace` would read a `$&` in the new text as a pattern; here it goes in as it is.
  return splice(text, index, match.length, change(match));
}

/**
 * With the length 0 it only inserts. Otherwise `splice('abcdef', 2, 3, 'X')` gives `abXf`.
 */
function splice(text: string, start: number, length: number, inserted: string): string {
  return text.slice(0, start) + inserted + text.slice(start + length);
}
