/*
 * Lays out the random graph of each seed with two layouts and expects no faults. The graph is
 * built anew for each layout, as its nodes belong to the graph shown before.
 */
import { expect, it } from 'vitest';
import { LayeredLayout } from '../../../../../../../src/kaw/suite/ui/commons/networkgraph/layout/LayeredLayout.ts';
import { SwimLaneChainLayout } from '../../../../../../../src/kaw/suite/ui/commons/networkgraph/layout/SwimLaneChainLayout.ts';
import { seeds } from '../../../../../../support/seeds.ts';
import { faultsOf, layOut, ORIENTATIONS, randomGraph } from './laidOut.ts';

it.each(seeds)(
  'leaves all nodes and groups room, and leads lines around them (%i)',
  async (seed) => {
    for (const Layout of [LayeredLayout, SwimLaneChainLayout]) {
      const orientation = ORIENTATIONS[seed % 4];
      const graph = await layOut({
        ...randomGraph(seed),
        orientation,
        layoutAlgorithm: new Layout(),
      });
      // The label names the layout and orientation, which the title lacks.
      expect(faultsOf(graph), `${Layout.name} ${orientation}`).toEqual([]);
    }
  },
);
