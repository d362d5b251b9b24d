/**
 * What one template may cost. Its data comes from a server, and often the template as well: either can
 * ask for more than a phone has.
 */

import directionMarks from '../../../../../base/strings/directionMarks.ts';
import cardLog from '../../../util/cardLog.ts';
import { ValueSizes } from '../../../util/ValueSizes.ts';

/** In milliseconds. A large card takes a tenth of it. */
const MAX_TIME = 2000;
/** Of one value, and of all that the template writes: characters, and members of records and lists. */
const MAX_SIZE = 10_000_000;

export class TemplateWork {
  private static running: TemplateWork | undefined;

  /** Whether the manifest holds the template, and no server has sent it. */
  readonly isTrusted: boolean;
  isSent = false;

  private readonly end = performance.now() + MAX_TIME;
  private readonly sizes = new ValueSizes();
  private readonly failed = new Set<string>();
  private written = 0;

  private constructor(isTrusted: boolean) {
    this.isTrusted = isTrusted;
  }

  /** Does a step of a template, whose expressions find the work as the current one. */
  static run<Result>(isTrusted: boolean, step: (work: TemplateWork) => Result): Result {
    const outer = TemplateWork.running;
    const work = new TemplateWork(isTrusted);
    TemplateWork.running = work;
    try {
      return step(work);
    } finally {
      TemplateWork.running = outer;
    }
  }

  static get current(): TemplateWork | undefined {
    return TemplateWork.running;
  }

  /** Fills what a server or a field for numbers reads, and no person: `isSent` says so meanwhile. */
  send<Result>(step: () => Result): Result {
    const isInner = this.isSent;
    this.isSent = true;
    try {
      return directionMarks.leaveOut(step);
    } finally {
      this.isSent = isInner;
    }
  }

  checkTime(): void {
    if (performance.now() > this.end) {
      throw new RangeError('The template takes too long');
    }
  }

  /** Before what is about to have that size comes into being. */
  checkSize(size: number): void {
    if (size > MAX_SIZE) {
      throw new RangeError('The template makes too much of its data');
    }
  }

  checkValue(value: unknown): void {
    this.checkSize(this.sizes.of(value));
  }

  /** Once for all records of a list. */
  reportFailure(expression: string): void {
    if (!this.failed.has(expression)) {
      this.failed.add(expression);
      cardLog.error(`The payload's expression "${expression}" has failed on the data`);
    }
  }

  write(value: unknown): void {
    this.written += this.sizes.of(value);
    this.checkSize(this.written);
  }
}

export default TemplateWork;
