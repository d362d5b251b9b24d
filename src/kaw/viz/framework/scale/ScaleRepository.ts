import type { ScaleProcessor } from './types.ts';

/** The processors that build scales, by scale type ("categoryScale"). */
const ScaleRepository = new Map<string | undefined, ScaleProcessor>();

export default ScaleRepository;
