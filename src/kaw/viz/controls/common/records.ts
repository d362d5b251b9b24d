/** What a chart, one of the controls around it, or a package of both is saved as. */
// biome-ignore lint/suspicious/noExplicitAny: JSON of others
export type Saved = Record<string, any>;

/** How an application sets a control up: by name, also for the controls that it holds. */
// biome-ignore lint/suspicious/noExplicitAny: JSON of others
export type UIConfig = Record<string, any>;
