import Constants from '../data/feed/Constants.ts';
import type { ChartFeedDefinition, ManifestBundle } from '../manifests/types.ts';

type Limits = Pick<ChartFeedDefinition, 'min' | 'max'>;
type OfDimension = Limits &
  Pick<
    ChartFeedDefinition,
    'aaIndex' | 'acceptMND' | 'minStackedDims' | 'maxStackedDims' | 'description'
  >;
type OfMeasure = Limits & Pick<ChartFeedDefinition, 'mgIndex'>;

/** How the sets of feeds are written. */
const define = {
  /** A bundle with nothing but the set. */
  set: (id: string, ...feeds: ChartFeedDefinition[]): ManifestBundle => ({
    viz: [],
    module: [],
    feeds: [{ id, feeds }],
  }),

  /** The name is given by the key of its text. */
  dimension: (id: string, name: string, rest: OfDimension): ChartFeedDefinition => ({
    id,
    name,
    type: Constants.Type.Dimension,
    ...rest,
  }),

  measure: (id: string, name: string, rest: OfMeasure): ChartFeedDefinition => ({
    id,
    name,
    type: Constants.Type.Measure,
    ...rest,
  }),
};

export default define;
