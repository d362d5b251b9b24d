/** Piles up the values of each category, so that every series gets a segment of the stack. */

export interface StackHandler {
  /** Where the segment begins. */
  getBase(index: number, value: number, series?: number): number;
  /** Files the value and answers where its segment ends. Filing a pair again stacks nothing. */
  add(index: number, value: number, series?: number): number;
  reset(): void;
  destroy(): void;
}

interface StackRule {
  /** Which of the two totals of a category a value goes on. */
  sideOf(value: number): 0 | 1;
  /** The total after the value. */
  advance(total: number, value: number): number;
}

interface Stack {
  totals: [number, number];
  /** By series. */
  segments: [base: number, end: number][];
}

const RUNNING_SUM: StackRule = { sideOf: () => 0, advance: (total, value) => total + value };
const SIGNED: StackRule = { ...RUNNING_SUM, sideOf: (value) => (value < 0 ? 1 : 0) };

/** Positive values displace negative ones, which count only where a category has no others. */
const SIGN_RESTART: StackRule = {
  ...RUNNING_SUM,
  advance(total, value) {
    if (total === 0 || (total < 0 && value > 0)) {
      return value;
    }
    return Math.sign(total) === Math.sign(value) ? total + value : total;
  },
};

const DataHandler = {
  /** Bars and areas lie on the side of zero on which their values are; else there is one running sum. */
  getStackHandler(keepsSides: boolean, isPercentage = false): StackHandler {
    if (isPercentage) {
      return DataHandler.getPercentageStackHandler();
    }
    return new Stacks(keepsSides ? SIGNED : RUNNING_SUM);
  },

  getPercentageStackHandler(): StackHandler {
    return new Stacks(SIGN_RESTART);
  },

  /** For series that stand among stacked ones and are not stacked themselves. */
  getHandler(): StackHandler {
    return { getBase: () => 0, add: (_index, value) => value, reset() {}, destroy() {} };
  },
};

class Stacks implements StackHandler {
  private readonly _rule: StackRule;
  private _stacks: Stack[] = [];

  constructor(rule: StackRule) {
    this._rule = rule;
  }

  getBase(index: number, value: number, series = 0): number {
    const stack = this._stacks[index];
    return stack?.segments[series]?.[0] ?? stack?.totals[this._rule.sideOf(value)] ?? 0;
  }

  add(index: number, value: number, series = 0): number {
    const { totals, segments } = (this._stacks[index] ??= { totals: [0, 0], segments: [] });

    if (!segments[series]) {
      const side = this._rule.sideOf(value);
      const end = this._rule.advance(totals[side], value);
      segments[series] = [totals[side], end];
      // a value that is no finite number has no segment, and must not cost the others theirs
      totals[side] = Number.isFinite(end) ? end : totals[side];
    }
    return segments[series][1];
  }

  reset(): void {
    this._stacks = [];
  }

  destroy(): void {
    this.reset();
  }
}

export default DataHandler;
