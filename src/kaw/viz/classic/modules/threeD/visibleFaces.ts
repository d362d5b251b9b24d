import type ProjectionMatrix from './ProjectionMatrix.ts';
import Vector3D from './Vector3D.ts';

/** Which sides of a box the viewer sees; of the others he sees those opposite. */
export interface VisibleFaces {
  /** The right side. */
  isRenderRT: boolean;
  /** The top. */
  isRenderTP: boolean;
  /** The front. */
  isRenderFT: boolean;
}

const AWAY = new Vector3D(0, 0, 1);

function visibleFaces(matrix: ProjectionMatrix): VisibleFaces {
  const awayAlong = (x: number, y: number, z: number) =>
    new Vector3D(x, y, z).transform(matrix).dotProduct(AWAY);

  return {
    isRenderRT: awayAlong(1, 0, 0) < 0,
    isRenderTP: awayAlong(0, -1, 0) < 0,
    isRenderFT: awayAlong(0, 0, 1) > 0,
  };
}

export default visibleFaces;
