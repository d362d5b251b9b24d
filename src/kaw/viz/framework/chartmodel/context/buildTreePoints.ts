/*
 * Walks the tree depth first and stores on each node a data point whose context extends a copy of
 * its parent's, so a leaf also carries the titles written for its ancestors. The result holds the
 * leaves alone, keyed by point id; inner points are reached through their nodes.
 */
import DataUtils from '../../common/util/DataUtils.ts';
import ModelDataPoint from '../ModelDataPoint.ts';
import type { BindingResults, DataContext, DataPoints, TreeNode, TreeNodes } from '../types.ts';
import builders from './builders.ts';

/** Gives every node of a tree map a data point, and answers those of the leaves. */
function buildTreePoints(results: BindingResults, roots: TreeNodes): DataPoints {
  const leaves: DataPoints = {};

  /** Answers the number of levels down to the last leaf. */
  function walk(nodes: TreeNodes, parent: DataContext, above: number[]): number {
    let levelNum = above.length;

    for (const [index, node] of Object.values(nodes).entries()) {
      const context = contextOf(results, node, parent, above.length);
      const address = [index, ...above];

      // A node that already has a point passes on its id, so the number survives a rebuild;
      // otherwise undefined makes the constructor draw the next one.
      node.dp = new ModelDataPoint(context, address, node.dp?.id);
      node.dp.kind = 'tree';
      // The point holds this same object, so it sees the late write. The last child decides: a
      // root whose last child is a leaf gets 2.
      context.levelNum = levelNum = node.children
        ? walk(node.children, context, address)
        : address.length;
      if (!node.children) {
        leaves[node.dp.id] = node.dp;
      }
    }
    return levelNum;
  }

  walk(roots, {}, []);
  return leaves;
}

function contextOf(
  results: BindingResults,
  node: TreeNode,
  parent: DataContext,
  level: number,
): DataContext {
  const context = { ...parent };
  const field = results.title?.metaData[level];

  if (field) {
    DataUtils.setContextValue(context, field.id, DataUtils.getDimensionValue(node.title));
    if (!DataUtils.isPlainValue(node.title)) {
      context[field.id + DataUtils.DIMENSION_DISPLAYNAME_SUFFIX] =
        DataUtils.getDimensionDisplayName(node.title);
    }
  }
  // Inner nodes get no values from these feeds.
  for (const feed of node.children ? [] : (['weight', 'color', 'context'] as const)) {
    if (feed in node) {
      builders.writeFeed(context, results, feed, node[feed]);
    }
  }
  context.level = level;
  return context;
}

export default buildTreePoints;
