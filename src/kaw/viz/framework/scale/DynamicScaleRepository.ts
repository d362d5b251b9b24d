import type { DynamicScaleProcessor } from './DynamicScaleProcessor.ts';

/** The classes that choose scaling factors, by chart type without "info/". */
const DynamicScaleRepository = new Map<string, typeof DynamicScaleProcessor>();

export default DynamicScaleRepository;
