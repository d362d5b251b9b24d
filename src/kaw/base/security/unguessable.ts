/** A word that no server and no user can know. It has letters and digits alone. */
function unguessable(): string {
  return `k${Math.random().toString(36).slice(2)}${Math.random().toString(36).slice(2)}`;
}

export default unguessable;
