import ObjectUtils from '../../../framework/common/util/ObjectUtils.ts';
import type { PropertyTree } from '../../../framework/core/options.ts';
import type MultiAxesDataAdapter from '../../data/MultiAxesDataAdapter.ts';
import type { ModuleNode } from '../../manifests/types.ts';
import type { Module, ModuleContext } from '../../modules/contract.ts';
import modules from '../../modules/Manifest.ts';
import type NodeSelection from '../../svg/NodeSelection.ts';
import Constants from '../Constants.ts';
import ignite from '../ignite.ts';

export interface ModuleRequest {
  /** The data adapter of the parent. */
  dataset: MultiAxesDataAdapter;
  /** All properties of the chart, by category. */
  props: PropertyTree;
  conf: ModuleNode;
}

/** Makes the children of a module, each with its share of the data and the properties. */
function modulebuilder(
  { dataset, props, conf }: ModuleRequest,
  parents: Readonly<Record<string, NodeSelection | undefined>>,
  context: ModuleContext,
): Record<string, Module> {
  const children: Record<string, Module> = {};

  for (const [alias, node] of Object.entries(conf.modules ?? {})) {
    if (node) {
      const child = ignite(node.id!, context, Constants.CSS.CLASS.MODULEPREFIX + alias);
      const isContainer = modules.get(node.id!)!.type === Constants.Type.Container;

      child.data?.(node.data ? dataset.createDataAdapterForModule(node.data) : dataset);
      child.alias = alias;
      configure(child, node, props, parents[alias], isContainer);
      children[alias] = child;
    }
  }
  return children;
}

/** A container gets all properties, since it hands them on; any other module its category. */
function configure(
  child: Module,
  node: ModuleNode,
  props: PropertyTree,
  parent: NodeSelection | undefined,
  isContainer: boolean,
): void {
  const { propertyCategory: category, properties: own } = node.configure ?? {};

  if (isContainer) {
    child.parent?.(parent);
    child.config?.(node);
    child.properties?.(
      ObjectUtils.extendByRepalceArray(true, {}, category ? { [category]: own } : null, props),
    );
  } else {
    child.properties?.(
      ObjectUtils.extendByRepalceArray(true, {}, own, category ? props[category] : null),
    );
    child.parent?.(parent);
  }
}

export default modulebuilder;
