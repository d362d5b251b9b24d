declare module 'amaro' {
  /** Erases types in place: every other character keeps its line and column. */
  export function transformSync(
    source: string,
    options: { mode: 'strip-only'; filename?: string },
  ): { code: string };
}
