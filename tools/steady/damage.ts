/** Damages the files of a card at random: members dropped, of another type, huge, deep, oddly named. */
import type { Random } from './Random.ts';
import type { Specimen } from './specimens.ts';

export interface Damaged {
  /** The JSON texts by their paths. */
  texts: Record<string, string>;
  /** What has been done, for people. */
  damages: string[];
}

interface Member {
  owner: Record<string, unknown>;
  name: string;
  path: string;
}

/** Changes the member, and says how. */
type Damage = (member: Member, random: Random) => string;

const OTHER_VALUES: unknown[] = [
  ...[null, true, false, 0, -1, 0.5, '', 'text', [], {}, [null], [[]], ['text'], [{}]],
  ...[{ path: 7 }, { parts: [null] }, { length: 3 }, { toString: 1, valueOf: 1 }],
  ...['{', '{/}', '{= 1 + }', '{nowhere>/x}', '{{parameters.x}}', '{{destinations.x}}'],
];
const ODD_NAMES = ['__proto__', '__proto__', 'constructor', 'prototype', 'toString'];
const HUGE_NUMBERS = [1e9, -1e9, 2 ** 53, 1e308, -1e308, 5e-324];
const HUGE_TEXT = 100_000;
const HUGE_LIST = 1500;
const DEPTHS = [40, 400, 20_000];

/** Stands for nesting until the text is written, since that may be too deep to be written as a value. */
const NESTING = /"nested (\d+) (lists|records)"/g;

const DAMAGES: Damage[] = [drop, drop, retype, retype, retype, inflate, nest, misname];

/** One to three damages, two thirds of them to the manifest. */
export function damage({ files }: Specimen, random: Random): Damaged {
  const copies: Record<string, unknown> = JSON.parse(JSON.stringify(files));
  const damages = Array.from({ length: 1 + random.below(3) }, () => {
    const name = random.oneIn(3) ? random.pick(Object.keys(files)) : 'manifest.json';
    const member = random.pick(membersFrom({ owner: copies, name, path: name }));
    return `${member.path} ${random.pick(DAMAGES)(member, random)}`;
  });

  const texts = Object.keys(files).map((path) => [path, write(copies[path])]);
  return { texts: Object.fromEntries(texts), damages };
}

function drop({ owner, name }: Member): string {
  if (Array.isArray(owner)) {
    owner.splice(Number(name), 1);
  } else {
    delete owner[name];
  }
  return 'is dropped';
}

function retype(member: Member, random: Random): string {
  return put(member, structuredClone(random.pick(OTHER_VALUES)));
}

function inflate(member: Member, random: Random): string {
  const value = member.owner[member.name];

  if (Array.isArray(value) && JSON.stringify(value).length < HUGE_TEXT) {
    const entries = Array.from({ length: HUGE_LIST }, (_, index) => value[index % value.length]);
    put(member, JSON.parse(JSON.stringify(entries)));
    return `has ${HUGE_LIST} entries`;
  }
  if (typeof value === 'string' && value) {
    put(member, value.repeat(Math.ceil(HUGE_TEXT / value.length)));
    return `is repeated to ${HUGE_TEXT} characters`;
  }
  return put(member, random.pick(HUGE_NUMBERS));
}

function nest(member: Member, random: Random): string {
  return put(member, `nested ${random.pick(DEPTHS)} ${random.pick(['lists', 'records'])}`);
}

/** The odd name is that of the member, its value, or a further member beside it. */
function misname(member: Member, random: Random): string {
  const name = random.pick(ODD_NAMES);
  if (random.oneIn(3) || Array.isArray(member.owner)) {
    return put(member, name);
  }
  if (random.oneIn(2)) {
    put({ ...member, name }, { polluted: true, prototype: { polluted: true } });
    return `has "${name}" beside it`;
  }
  const value = member.owner[member.name];
  drop(member);
  put({ ...member, name }, value);
  return `is named "${name}"`;
}

function put({ owner, name }: Member, value: unknown): string {
  const rights = { enumerable: true, writable: true, configurable: true };
  Object.defineProperty(owner, name, { value, ...rights });
  return `is ${JSON.stringify(value)?.slice(0, 40)}`;
}

/** The member and all that lie within it. */
function membersFrom(member: Member): Member[] {
  const value = member.owner[member.name];
  const owner = (typeof value === 'object' && value ? value : {}) as Member['owner'];
  const inner = Object.keys(owner).map((name) => ({ owner, name, path: `${member.path}/${name}` }));
  return [member, ...inner.flatMap(membersFrom)];
}

function write(value: unknown): string {
  return (JSON.stringify(value) ?? '').replace(NESTING, (_, depth, kind) => {
    const [start, end] = kind === 'lists' ? ['[', ']'] : ['{"data":', '}'];
    return `${start.repeat(depth)}1${end.repeat(depth)}`;
  });
}
