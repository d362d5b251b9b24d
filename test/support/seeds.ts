/** Where chance begins for each repetition of a test: SEEDS=500 tries more, and SEED=7 begins there. */
const first = Number(process.env.SEED ?? 1);

export const seeds = Array.from(
  { length: Number(process.env.SEEDS ?? 12) },
  (_seed, index) => first + index,
);
