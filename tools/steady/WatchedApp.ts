import { Console } from 'node:console';
import { Writable } from 'node:stream';
import jsdomUtils from 'jsdom/lib/generated/idl/utils.js';
import { NativeApp } from '../NativeApp.ts';
import { type PlatformName, type StartOptions, startBuilt } from '../startBuilt.ts';
import { EXAMPLES, type Specimen } from './specimens.ts';

/** What cards can leave behind, in numbers. */
export type Holdings = Record<string, number>;

const HOSTS = ['healthy', 'damaged'] as const;
type Host = (typeof HOSTS)[number];

/** In milliseconds: longer than the runtime waits for anything. */
const PATIENCE = 120_000;

/** How the adapters and the document report an exception that nobody has caught. */
const UNCAUGHT = /^(callTimeout failed|Exception occurred processing callback|Error: Uncaught)/;

/** In place of the script of the analytics service. */
const WIDGET_SCRIPT = `kaw.qex = { api: { widget: { setup() {}, export: async () => '<svg/>' } } };`;

/** The native app, with an eye on what it must never see: exceptions, silence, and things that stay. */
export class WatchedApp extends NativeApp {
  /** All that the runtime has written to the console. */
  readonly log: string[];
  readonly #escapes: string[] = [];
  readonly #onRejection = (reason: unknown) => this.#escapes.push(`rejected: ${stackOf(reason)}`);

  /** Time stands still at noon, and moves only while an answer is waited for. */
  constructor(dist: string, name: PlatformName, options?: StartOptions) {
    const log: string[] = [];
    const keeper = new Writable({ write: (entry, _, done) => done(void log.push(String(entry))) });
    super(
      startBuilt(dist, name, {
        time: 'controlled',
        now: Date.UTC(2027, 0, 12, 12),
        console: new Console(keeper),
        files: Object.fromEntries(HOSTS.map((host) => [`https://${host}.example/`, EXAMPLES])),
        answers: { 'lumidra/widget.js': WIDGET_SCRIPT, 'POST https://shop.example/orders': '' },
        ...options,
      }),
    );
    this.log = log;
    process.on('unhandledRejection', this.#onRejection);
  }

  close(): void {
    process.off('unhandledRejection', this.#onRejection);
    this.platform.close();
  }

  /** Puts the files of a card on a server, or these texts in their place. Answers the manifest's URL. */
  serve({ name, files }: Specimen, texts?: Record<string, string>): string {
    const host: Host = texts ? 'damaged' : 'healthy';
    const folder = `https://${host}.example/${name}/`;

    for (const [path, value] of Object.entries(files)) {
      const headers = { 'Content-Type': 'application/json' };
      const body = texts?.[path] ?? JSON.stringify(value);
      this.platform.network.answer(folder + path, { headers, body });
    }
    return `${folder}manifest.json`;
  }

  /** Calls an operation without waiting for what follows from it. */
  send(operation: string, ...args: unknown[]): void {
    try {
      this.platform.call(operation, ...args);
    } catch (error) {
      this.#escapes.push(`thrown by ${operation}: ${stackOf(error)}`);
    }
  }

  /** Lets the runtime work, and time go by if need be. Answers whether that has come true. */
  async waitUntil(isTrue: () => unknown): Promise<boolean> {
    await this.platform.flush();
    if (!isTrue()) {
      await this.platform.clock.advance(PATIENCE);
    }
    return !!isTrue();
  }

  /** Nobody does anything for so long that whatever works on is noticed. */
  async countFirings(): Promise<number> {
    const { clock } = this.platform;
    const before = clock.firings;
    await clock.advance(PATIENCE);
    return clock.firings - before;
  }

  /** Does all that the user can do to a card by its manifest. `text` is what he types. */
  async operate(cardId: string, text: string, limit = Infinity): Promise<void> {
    for (const [operation, ...args] of operationsIn(this.manifestOf(cardId), text).slice(
      0,
      limit,
    )) {
      this.send(operation, cardId, ...args);
      await this.platform.flush();
    }
  }

  /** Asks for the image of the card, by the operation for its type. */
  requestImage(cardId: string, key: string, size = [600, 400], scheme = 'light'): void {
    const isWidget = this.manifestOf(cardId)?.['kaw.card'].type === 'Lumidra';
    this.send(isWidget ? 'generateQEX' : 'generateSvg', cardId, ...size, scheme, key, null);
  }

  /** The images and refusals that have come for that key. */
  answersTo(key: string): string[] {
    return [...this.received('updatedSVG'), ...this.received('errorSVG')]
      .filter((answer) => answer.key === key)
      .map((answer) => ('svg' in answer ? answer.svg : answer.message));
  }

  /** The exceptions that the runtime has let out since it was last told to forget. */
  getEscapes(): string[] {
    return [...this.#escapes, ...this.log.filter((entry) => UNCAUGHT.test(entry))];
  }

  /** Empties the records of the stand-in, which would grow in place of the runtime. */
  forget(): void {
    const { events, network, openedUrls } = this.platform;
    for (const record of [events, network.requests, openedUrls, this.log, this.#escapes]) {
      record.length = 0;
    }
  }

  /** An element that nobody holds any more counts until it has been collected. */
  countHoldings(): Holdings {
    const sizeOf = (name: string) =>
      `Object.keys(kaw.ui.require('kaw/ui/core/${name}Registry')?.all() ?? {}).length`;
    const count = (expression: string) => Number(this.platform.run(expression));
    return {
      cards: count(`kaw.ui.require('kaw/bridge/cardRegistry')._cards.size`),
      elements: count(sizeOf('Element')),
      areas: count(sizeOf('UIArea')),
      components: count(sizeOf('Component')),
      timers: this.platform.clock.timerCount,
      nodes: countNodes(this.platform.window.document),
    };
  }

  /**
   * Of what stays when all cards are gone. Code that runs for the first time may add some for good. The
   * document's own machinery, whose functions are not of the runtime's realm, adds some for each text that
   * is parsed.
   */
  countListeners(): number {
    const { window } = this.platform;
    const { document } = window;
    const lasting = [window, document, document.documentElement, document.body];
    const lists = lasting.flatMap((target): unknown[][] =>
      Object.values(jsdomUtils.implForWrapper(target)._eventListeners),
    );
    return lists.flat().filter(isOfRuntime).length;
  }

  /** Whether a key of some card has reached what all objects share. */
  isPolluted(): boolean {
    return !!this.platform.run(`[{}, [], '', Object, kaw].some((value) => value.polluted)`);
  }
}

function isOfRuntime(listener: unknown): boolean {
  const { callback } = listener as { callback: { objectReference?: unknown } };
  return !(callback.objectReference instanceof Function);
}

type Operation = [name: string, ...args: unknown[]];

function operationsIn(value: unknown, text: string, path = ''): Operation[] {
  if (typeof value !== 'object' || !value || path.split('/').length > 12) {
    return [];
  }
  const { actions, id, type } = value as Record<string, unknown>;
  const name = path.split('/').at(-1);
  const isOffered = (condition: unknown, operation: Operation) => (condition ? [operation] : []);

  return [
    ...isOffered(path.endsWith(`/filters/${name}`) && type === 'Search', [
      'setFilterValue',
      name,
      text,
    ]),
    ...isOffered(typeof id === 'string' && (type === 'Input' || type === 'TextArea'), [
      'updateForm',
      id,
      { value: text },
    ]),
    ...isOffered(type === 'Calendar', ['setCalendarDate', '2027-01-12T12:00:00Z']),
    ...isOffered(actions, ['performAction', path]),
    ...Object.entries(value).flatMap(([key, member]) =>
      operationsIn(member, text, `${path}/${key}`),
    ),
  ];
}

/** Without the illustrations, of which the page keeps each once it has been shown. */
function countNodes(node: Node): number {
  if ((node as Element).id === 'kaw-illustration-pool') {
    return 0;
  }
  let count = 1;
  for (let child = node.firstChild; child; child = child.nextSibling) {
    count += countNodes(child);
  }
  return count;
}

function stackOf(error: unknown): string {
  return String((error as Error | null)?.stack ?? error);
}
