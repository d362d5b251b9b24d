/**
 * What one template may cost. Its data comes from a server, and often the template as well: either can
 * ask for more than a phone has.
 */

/** In milliseconds. A large card takes a tenth of it. */
const MAX_TIME = 2000;
/** Of one value, and of all that the template writes: characters, and members of records and lists. */
const MAX_SIZE = 10_000_000;

export class TemplateWork {
  private static running: TemplateWork | undefined;

  /** Whether the manifest holds the template, and no server has sent it. */
  readonly isTrusted: boolean;

  private readonly end = performance.now() + MAX_TIME;
  private readonly sizes = new WeakMap<object, number>();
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

  /** A value can hold the same list many times over, and would be written out each time. */
  checkValue(value: unknown): void {
    this.checkSize(this.sizeOf(value));
  }

  write(value: unknown): void {
    this.written += this.sizeOf(value);
    this.checkSize(this.written);
  }

  private sizeOf(value: unknown): number {
    if (typeof value === 'string') {
      return value.length + 1;
    }
    if (typeof value !== 'object' || value === null) {
      return 1;
    }
    const known = this.sizes.get(value);
    if (known !== undefined) {
      return known;
    }
    let size = 1;
    for (const member of Object.values(value)) {
      size += this.sizeOf(member);
    }
    this.sizes.set(value, size);
    return size;
  }
}

export default TemplateWork;
