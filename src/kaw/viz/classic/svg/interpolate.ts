import { interpolate as between } from 'd3-interpolate';

/** The way from one value to another: it is called with 0 at the start and 1 at the end. */
export type Way<V> = (progress: number) => V;

/** What the numbers of a transform's step are where it moves nothing. */
const atRest: Readonly<Record<string, string>> = { translate: '0', rotate: '0', scale: '1' };

const interpolate = {
  /** Between numbers, colours, lists, and texts by the numbers in them. What has no way jumps. */
  values<V>(from: V, to: V): Way<V> {
    return between(from as string, to as string) as Way<V>;
  },

  /** Between transforms. One that does not have the target's steps starts from where they move nothing. */
  transforms(from: string, to: string): Way<string> {
    return interpolate.values(shapeOf(from) === shapeOf(to) ? from : startOf(to), to);
  },
};

/** "translate(# #)" of "translate(3, 4)". */
function shapeOf(transform: string): string {
  return transform.replace(/-?[\d.]+(e-?\d+)?/gi, '#').replace(/[\s,]+/g, ' ');
}

function startOf(transform: string): string {
  return transform.replace(/(\w+)\(([^)]*)\)/g, (whole, step, numbers) =>
    step in atRest ? `${step}(${numbers.replace(/[^\s,]+/g, atRest[step])})` : whole,
  );
}

export default interpolate;
