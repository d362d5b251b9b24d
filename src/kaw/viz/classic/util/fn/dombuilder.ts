import Logger from '../../../framework/common/log/Logger.ts';
import type { ModuleNode } from '../../manifests/types.ts';
import GlobalConstants from '../../modules/GlobalConstants.ts';
import modules from '../../modules/Manifest.ts';
import type NodeSelection from '../../svg/NodeSelection.ts';
import Constants from '../Constants.ts';
import elementutil from '../elementutil.ts';

const { DIV, NONE } = GlobalConstants.RenderTo;

/**
 * Makes the element of each module in that of their parent. A module that draws nothing itself has
 * none; one that is not registered is left out.
 */
function dombuilder(
  parent: NodeSelection,
  nodes: Readonly<Record<string, ModuleNode | null>>,
): Record<string, NodeSelection | undefined> {
  const isInSVG = elementutil.isSVG(parent);
  const elements: Record<string, NodeSelection | undefined> = {};

  for (const [alias, node] of Object.entries(nodes)) {
    const manifest = node && modules.get(node.id!);

    if (manifest) {
      const target = manifest.renderto;
      if (isInSVG && target === DIV) {
        Logger.error('Configuration Error! Does not allow append div under svg element!');
      }
      const tag = target === DIV ? 'div' : isInSVG ? 'g' : 'svg';
      elements[alias] =
        target === NONE
          ? undefined
          : parent.append(tag, { class: Constants.CSS.CLASS.MODULEPREFIX + alias });
    }
  }
  return elements;
}

export default dombuilder;
