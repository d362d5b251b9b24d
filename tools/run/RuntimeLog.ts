import { Console } from 'node:console';
import { Writable } from 'node:stream';

/** Tells of a file that joins a component's modules, which an author's component seldom has. */
const NO_FAULT = '(kaw.ui.core.Component#preload)';

/** Holds back what the runtime logs until it is known how the card has ended, unless all is wanted. */
export class RuntimeLog {
  /** The console to give the runtime. */
  readonly console: Console;
  #entries: string[] = [];

  constructor(showsAll: boolean) {
    const keeper = new Writable({
      write: (entry, _encoding, done) => {
        this.#entries.push(String(entry));
        done();
      },
    });
    this.console = new Console(showsAll ? process.stderr : keeper);
  }

  /** Prints the first line of each entry so far, which leaves out the stacks. */
  printHeadlines(): void {
    for (const entry of this.#entries.splice(0)) {
      if (!entry.includes(NO_FAULT)) {
        console.error(entry.split('\n', 1)[0]);
      }
    }
  }

  clear(): void {
    this.#entries = [];
  }
}
