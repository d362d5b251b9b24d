import type { Box } from '../contracts.ts';
import BaseReferenceLines from './BaseReferenceLines.ts';

/** With two value axes the place of a label tells its axis, so labels stay where they are. */
export class DualReferenceLines extends BaseReferenceLines {
  override smartLayoutReferenceLineLabel(rect: Box): Box {
    return rect;
  }
}

export default DualReferenceLines;
