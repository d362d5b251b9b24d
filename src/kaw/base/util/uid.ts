let count = 0;

/** An id that no other call of this run has given. */
function uid(): string {
  return `id-${Date.now()}-${count++}`;
}

export default uid;
