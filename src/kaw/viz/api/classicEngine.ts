/** What the older chart engine does for the chart types of its own. */
interface ClassicEngine {
  hasType(type: string | undefined): boolean;
  // its charts and documents are others than this engine's
  // biome-ignore lint/suspicious/noExplicitAny: the engine is loaded by name
  createViz(options: unknown): any;
  // biome-ignore lint/suspicious/noExplicitAny: the engine is loaded by name
  loadViz(saved: unknown, container: HTMLElement): any;
  // biome-ignore lint/suspicious/noExplicitAny: the engine is loaded by name
  migrate(saved: any): any;
}

let engine: ClassicEngine | null = null;

/** Charts of those types are handed over to it from its start on. This engine never loads it. */
const classicEngine = {
  start(started: ClassicEngine): void {
    engine = started;
  },

  /** Nothing for the types of this engine. */
  for(chart: { type?: string } | null | undefined): ClassicEngine | null {
    return engine?.hasType(chart?.type) ? engine : null;
  },
};

export default classicEngine;
