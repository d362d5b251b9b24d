/** Chance that can be repeated: the same seed and number give the same draws. */
export class Random {
  #state: number;

  constructor(seed: number, number: number) {
    this.#state = mix(mix(seed) + number);
  }

  /** A whole number from 0 up to the limit, without it. */
  below(limit: number): number {
    this.#state = (this.#state + 0x9e3779b9) | 0;
    return mix(this.#state) % limit;
  }

  oneIn(count: number): boolean {
    return this.below(count) === 0;
  }

  pick<Value>(values: readonly Value[]): Value {
    return values[this.below(values.length)];
  }
}

function mix(value: number): number {
  const once = Math.imul(value ^ (value >>> 16), 0x21f0aaad);
  const twice = Math.imul(once ^ (once >>> 15), 0x735a2d97);
  return (twice ^ (twice >>> 15)) >>> 0;
}
