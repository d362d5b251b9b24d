/** Measures how long things take, into the performance timeline of the platform if it has one. */

interface Start {
  start: number;
  detail: string;
}

const running = new Map<string, Start>();

const Measurement = {
  /** A measurement of the same id that is still running starts anew. */
  start(id: string, description: string): void {
    running.set(id, { start: window.performance?.now?.() ?? 0, detail: description });
  },

  /** Without a start, nothing is recorded. */
  end(id: string): void {
    const measurement = running.get(id);
    if (running.delete(id)) {
      window.performance?.measure?.(id, measurement);
    }
  },
};

export default Measurement;
