import ChainRegistry from '../../framework/binding/ChainRegistry.ts';
import BaseChains from './BaseChains.ts';
import BulletChains from './BulletChains.ts';
import PieChains from './PieChains.ts';
import TBulletChains from './TBulletChains.ts';
import TreeChains from './TreeChains.ts';
import TYChains from './TYChains.ts';
import WaterfallChains from './WaterfallChains.ts';
import XXChains from './XXChains.ts';
import YYChains from './YYChains.ts';

/** A family with two value axes has the chain of that with one, which runs once for each axis. */
const FAMILIES = {
  '': BaseChains,
  xy: BaseChains,
  xyy: BaseChains,
  yy: YYChains,
  pie: PieChains,
  bullet: BulletChains,
  waterfall: WaterfallChains.plain,
  stackedWaterfall: WaterfallChains.stacked,
  tWaterfall: WaterfallChains.overTime,
  treemap: TreeChains,
  xx: XXChains,
  ty: TYChains,
  tyy: TYChains,
  tBullet: TBulletChains,
};

/** Tells the engine how each family of the built-in charts binds its data. */
function registerChains(): void {
  for (const [family, chain] of Object.entries(FAMILIES)) {
    ChainRegistry.registerChain(family, chain);
  }
}

export default registerChains;
