/** What a chart, one of the controls around it, or a package of both is saved as. */
export type Saved = Record<string, any>;

/** How an application sets a control up: by name, also for the controls that it holds. */
export type UIConfig = Record<string, any>;
