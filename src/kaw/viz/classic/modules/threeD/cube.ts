import type { DrawnElement } from '../../../framework/common/svg/Selection.ts';
import NodeSelection from '../../svg/NodeSelection.ts';
import Constants from '../../util/Constants.ts';
import type EffectManager from '../../util/EffectManager.ts';
import Point from './Point.ts';
import type ProjectionMatrix from './ProjectionMatrix.ts';
import visibleFaces from './visibleFaces.ts';

interface CubeSettings {
  width: number;
  height: number;
  depth: number;
  /** Puts the box into its place, and leads to the screen. */
  matrix: ProjectionMatrix;
  color: string;
  /** Of the top and the bottom. */
  colorlightC: string;
  /** Of the sides. */
  colordarkC: string;
  originalcolor: string;
  effectManager: EffectManager;
  drawingEffect: string;
}

// biome-ignore lint/suspicious/noExplicitAny: who draws the boxes knows their data
type Setting<Value> = Value | ((datum: any) => Value);

/** Draws a box into each group. Settings are values, or functions of the datum; without one they read. */
export type CubeGenerator = {
  [Name in keyof CubeSettings]: {
    (): Setting<CubeSettings[Name]>;
    (value: Setting<CubeSettings[Name]>): CubeGenerator;
  };
} & ((groups: NodeSelection) => void);

/** A rectangle in space: from a corner along two of the axes. */
interface Face {
  x?: number;
  y?: number;
  z?: number;
  sides: [Side, Side];
  fill: string;
}

interface Side {
  along: 'x' | 'y' | 'z';
  length: number;
}

const NAMES: (keyof CubeSettings)[] = [
  ...(['width', 'height', 'depth', 'matrix', 'color', 'colorlightC', 'colordarkC'] as const),
  ...(['originalcolor', 'effectManager', 'drawingEffect'] as const),
];
const { DATAPOINT, DATAPOINTDEFAULT } = Constants.CSS.CLASS;

/** Each generator has settings of its own. */
function cube(): CubeGenerator {
  const settings: Partial<Record<keyof CubeSettings, Setting<unknown>>> = {};
  const generator = ((groups) => {
    groups.each((datum, _index, _group, node) => {
      const own = Object.fromEntries(
        NAMES.map((name) => {
          const value = settings[name];
          return [name, typeof value === 'function' ? value(datum) : value];
        }),
      ) as unknown as CubeSettings;
      draw(node, own);
    });
  }) as CubeGenerator;

  return Object.assign(
    generator,
    ...NAMES.map((name) => ({
      [name](...given: [unknown?]) {
        if (given.length === 0) {
          return settings[name];
        }
        settings[name] = given[0];
        return generator;
      },
    })),
  );
}

/** The sides that the viewer sees, as one data point. */
function draw(group: DrawnElement, settings: CubeSettings): void {
  const { matrix } = settings;
  const origin = new Point(0, 0, 0).transform(matrix);
  const stepAlong = ({ along }: Side) => {
    const end = new Point(0, 0, 0);
    end[along] = 1;
    const { x, y } = end.transform(matrix);
    return [x - origin.x, y - origin.y];
  };

  NodeSelection.of(group)
    .selectAll(`:scope > .${DATAPOINT}`)
    .join('g', [null], { class: `${DATAPOINT} ${DATAPOINTDEFAULT}` })
    .selectAll(':scope > rect')
    .join('rect', facesOf(settings))
    .attr('width', ({ sides }) => sides[0].length)
    .attr('height', ({ sides }) => sides[1].length)
    .attr('fill', ({ fill }) => fill)
    .attr('transform', ({ x = 0, y = 0, z = 0, sides }) => {
      const corner = new Point(x, y, z).transform(matrix);
      return `matrix(${[...sides.flatMap(stepAlong), corner.x, corner.y].join(' ')})`;
    });
}

/** The front comes first, since its colour is that of the data point. */
function facesOf(settings: CubeSettings): Face[] {
  const { width, height, depth, color, colorlightC, colordarkC } = settings;
  const { isRenderFT, isRenderTP, isRenderRT } = visibleFaces(settings.matrix);
  const [x, y, z] = [
    { along: 'x', length: width } as const,
    { along: 'y', length: height } as const,
    { along: 'z', length: depth } as const,
  ];

  return [
    { z: isRenderFT ? 0 : depth, sides: [x, y], fill: fillOf(color, 'cubeSide', settings) },
    { y: isRenderTP ? 0 : height, sides: [x, z], fill: fillOf(colorlightC, 'cubeTop', settings) },
    { x: isRenderRT ? width : 0, sides: [z, y], fill: fillOf(colordarkC, 'cubeSide', settings) },
  ];
}

function fillOf(
  fillColor: string,
  graphType: string,
  { effectManager, drawingEffect }: CubeSettings,
): string {
  const direction = graphType === 'cubeTop' ? 'BottomUp' : undefined;
  return effectManager.register({ drawingEffect, fillColor, graphType, direction });
}

export default cube;
