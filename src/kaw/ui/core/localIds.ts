/** Ids inside a component, a view or a fragment begin with the id of that, and a separator. */
const localIds = {
  /** An id that has the prefix already stays as it is. */
  toGlobal(prefix: string, id: string): string {
    return id.startsWith(prefix) ? id : prefix + id;
  },

  toLocal(prefix: string, id: string | null | undefined): string | null {
    return id?.startsWith(prefix) ? id.slice(prefix.length) : null;
  },
};

export default localIds;
