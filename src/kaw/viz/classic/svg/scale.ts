import continuousScale, { type ContinuousScale, type TimeScale } from './continuousScale.ts';
import logarithms from './logarithms.ts';
import ordinalScale, { type OrdinalScale } from './ordinalScale.ts';

/** The scales of classic charts. Each call gives a new one. */
const scale = {
  linear: (): ContinuousScale => continuousScale(),
  /** For values above 0. */
  log: (): ContinuousScale => continuousScale(logarithms),
  time: (): TimeScale => continuousScale(),
  ordinal: <Value = number>(): OrdinalScale<Value> => ordinalScale<Value>(),
};

export default scale;
