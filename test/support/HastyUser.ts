import { vi } from 'vitest';
import Log from '../../src/kaw/base/Log.ts';
import { Random } from '../../tools/steady/Random.ts';
import { HeldNetwork } from './HeldNetwork.ts';

/** What may come next, given the number of the step. A promise in the answer may fail. */
export type Step = (index: number) => unknown;

/**
 * Does one thing after another without waiting for the server, which is slow and can be made to fail
 * (`network.trouble`). The same seed gives the same user. What is refused because something else is under way is no
 * fault; errors such as a TypeError are, wherever they end.
 */
export class HastyUser {
  readonly random: Random;
  readonly network: HeldNetwork;
  readonly crashes: string[] = [];
  /** All that has failed. */
  readonly errors: string[] = [];

  constructor(seed: number, number = 0) {
    this.random = new Random(seed, number);
    this.network = new HeldNetwork((below) => this.random.below(below));
    vi.spyOn(Log, 'warning').mockImplementation(() => {});
    vi.spyOn(Log, 'error').mockImplementation((...texts) => texts.forEach(this.note));
  }

  /** `check` says after each step what has to hold at any time. */
  async act(count: number, steps: readonly Step[], check?: () => void): Promise<void> {
    for (let index = 0; index < count; index++) {
      const step = this.random.pick(steps);
      new Promise((resolve) => resolve(step(index))).catch(this.note);
      await this.network.letThrough(this.random.below(6));
      check?.();
    }
  }

  /** From now on all is answered. */
  async calmDown(): Promise<void> {
    this.network.trouble = 0;
    await this.network.finish();
  }

  private readonly note = (error: unknown): void => {
    const text = String(error);
    this.errors.push(text);
    // the platform has one of these for a lost connection
    if (/^(Type|Range|Reference)Error(?!: No answer from)/.test(text)) {
      this.crashes.push(text);
    }
  };
}
