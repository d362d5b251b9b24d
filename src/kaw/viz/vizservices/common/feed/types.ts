/** Feeds and their fields as the services take and answer them. */

export interface LightWeightAnalysisObject {
  /** The name of the measure or dimension; "MND" for the measure names. */
  id: string;
  /** "Dimension", "Measure" or "MND". */
  type: string;
  /** The time axis takes only "Date". */
  dataType?: string;
  /** Of the measure names: the feeds whose measures they list. */
  measureNames?: string[];
  /** A dimension that has to stand behind the others of its feed. */
  inResult?: boolean;
}

export interface LightWeightFeedItem {
  id: string;
  /** "Dimension" or "Measure". */
  type?: string;
  values: LightWeightAnalysisObject[];
}

export type Field = LightWeightAnalysisObject;
export type Feeds = readonly LightWeightFeedItem[];
