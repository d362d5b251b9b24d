/**
 * How two sides are timed. They take short turns, so that a busy machine slows both alike. Within a
 * turn the mean counts, which gives each side the collection of its own garbage; of the turns, the median.
 */

/** Does a round of the work on new data, checks the result, and answers the work's time. */
export type Side = () => Promise<number>;

/** Milliseconds a round, and the median of the turns' ratios. */
export interface Comparison {
  own: number;
  peer: number;
  ratio: number;
}

/** Milliseconds of work. */
const TURN = 200;
const TURNS = 11;

/** The turns of the warm-up come first, and don't count. */
export async function compare([own, peer]: [Side, Side], warmUp: number): Promise<Comparison> {
  const turns: Comparison[] = [];

  for (let turn = 0; turn < warmUp + TURNS; turn += 1) {
    const times = { own: await takeTurn(own), peer: await takeTurn(peer) };
    turns.push({ ...times, ratio: times.own / times.peer });
  }

  const median = (figure: keyof Comparison) =>
    turns
      .slice(warmUp)
      .map((turn) => turn[figure])
      .sort((a, b) => a - b)[TURNS >> 1];
  return { own: median('own'), peer: median('peer'), ratio: median('ratio') };
}

/** The processor time of all threads in milliseconds, so waiting for a timer costs nothing. */
export async function timed<Result>(work: () => Result): Promise<[number, Awaited<Result>]> {
  const start = process.cpuUsage();
  const result = await work();
  const { user, system } = process.cpuUsage(start);
  return [(user + system) / 1000, result];
}

async function takeTurn(side: Side): Promise<number> {
  let time = 0;
  let rounds = 0;

  for (; time < TURN; rounds += 1) {
    time += await side();
  }
  return time / rounds;
}
