import type { AnswerRecord, Network } from '../../platform/Network.ts';
import { answerBatch, type ServiceRequest } from './answerBatch.ts';
import noteMetadata, { type Version } from './noteMetadata.ts';
import type { Random } from './Random.ts';

export type DamageAnswer = (answer: AnswerRecord) => AnswerRecord;

/** Marks the answer to a change, with one character of private use, which no damage can split. */
const RECEIPT = 'receipt';
const FIRST_MARK = 0xe000;

/**
 * An OData service of notes, in the words of either version. Its answers can be damaged. A change whose answer
 * got lost with that may have been made or not, as where a server or the way to it breaks down.
 */
export class NoteService {
  /** Without "/" at its end. */
  readonly url: string;
  readonly version: Version;
  /** The texts by their keys. */
  readonly notes = new Map([1, 2, 3].map((id) => [`n${id}`, `Note ${id}`]));
  metadata: AnswerRecord;
  /** For the next batch alone. */
  damageBatch: DamageAnswer | undefined;
  readonly #random: Random;
  #receipts = 0;

  constructor(network: Network, url: string, version: Version, random: Random) {
    this.url = url;
    this.version = version;
    this.#random = random;
    this.metadata = {
      headers: { 'content-type': 'application/xml' },
      body: noteMetadata[version],
    };
    network.answer(`${url}/$metadata`, () => this.metadata);
    network.answer(`HEAD ${url}/`, { headers: { 'x-csrf-token': 'token' } });
    network.answer(`POST ${url}/$batch`, ({ body }) => this.#answerBatch(String(body)));
  }

  async #answerBatch(text: string): Promise<AnswerRecord> {
    const undo = new Map<string, () => void>();
    const whole = await answerBatch(text, (request) => this.#answer(request, undo));
    const damage = this.damageBatch;
    this.damageBatch = undefined;
    const answer = damage?.(withVersion(whole)) ?? withVersion(whole);

    for (const [receipt, takeBack] of [...undo].reverse()) {
      if (!String(answer.body).includes(receipt) && this.#random.oneIn(2)) {
        takeBack();
      }
    }
    return answer;
  }

  #answer({ method, url, body }: ServiceRequest, undo: Map<string, () => void>): AnswerRecord {
    const { notes } = this;
    const [, key, rest = ''] = /^\/?Notes(?:\('(.*?)'\))?(.*)$/.exec(url) ?? [];

    if (method === 'GET') {
      return rest.startsWith('/$count')
        ? { body: String(notes.size), headers: { 'content-type': 'text/plain' } }
        : withVersion({ json: key === undefined ? this.#list() : this.#single(key) });
    }
    const id = key ?? `n${++this.#receipts}0`;
    const before = notes.get(id);
    const headers = { [RECEIPT]: String.fromCharCode(FIRST_MARK + ++this.#receipts) };
    undo.set(headers[RECEIPT], () =>
      before === undefined ? notes.delete(id) : notes.set(id, before),
    );
    if (method === 'DELETE') {
      notes.delete(id);
      return withVersion({ status: 204, headers });
    }
    notes.set(id, body.Text ?? before ?? '');
    return method === 'POST'
      ? withVersion({ status: 201, headers, json: this.#single(id) })
      : withVersion({ status: 204, headers });
  }

  #list(): object {
    const rows = [...this.notes.keys()].map((key) => this.#write(key));
    return this.version === 'v2' ? { d: { results: rows } } : { value: rows };
  }

  #single(key: string): object {
    return this.version === 'v2' ? { d: this.#write(key) } : this.#write(key);
  }

  #write(key: string): object {
    const values = { ID: key, Text: this.notes.get(key) ?? null };
    const uri = `${this.url}/Notes('${key}')`;
    return this.version === 'v2' ? { __metadata: { uri, type: 'notes.Note' }, ...values } : values;
  }
}

function withVersion(answer: AnswerRecord): AnswerRecord {
  return { ...answer, headers: { 'odata-version': '4.0', ...answer.headers } };
}
