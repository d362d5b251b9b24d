/** Numbers from 0 up to, but without, the given one; always the same ones for a seed. */
function randomNumbers(seed: number): (below: number) => number {
  let state = seed * 7919;
  return (below) => {
    state = (state * 1103515245 + 12345) & 0x7fffffff;
    return Math.floor((state / 0x80000000) * below);
  };
}

export default randomNumbers;
