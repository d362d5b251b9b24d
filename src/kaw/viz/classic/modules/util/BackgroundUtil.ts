/*
 * Creates a background module and draws it into a layer of its own within the given element. Size
 * and properties are set on the module before the layer calls it, and the same module is handed
 * back.
 */
import Selection from '../../../framework/common/svg/Selection.ts';
import NodeSelection from '../../svg/NodeSelection.ts';
import ignite from '../../util/ignite.ts';
import type { Module, ModuleContext } from '../contract.ts';

export interface BackgroundModule extends Module {
  setWidth(width: number): unknown;
  setHeight(height: number): unknown;
  setProperties(properties: object): unknown;
}

export interface BackgroundOptions {
  width: number;
  height: number;
  properties: object;
}

const CLASS_NAME = 'v-backgroundutil';

/** Draws a background behind all that an element holds. */
const BackgroundUtil = {
  initModule(context: ModuleContext): BackgroundModule {
    return ignite('kaw.viz.modules.background', context, CLASS_NAME);
  },

  drawBackground(
    selection: NodeSelection,
    background: BackgroundModule,
    { width, height, properties }: BackgroundOptions,
  ): BackgroundModule {
    // A layer that is there already is used again. A new one goes in as the first child, since SVG
    // paints in document order and the other content must cover it.
    const present = new Selection(selection.node()!).child(CLASS_NAME);
    const layer = present
      ? NodeSelection.of(present.node)
      : selection.insert('g', ':first-child', { class: CLASS_NAME });

    background.setWidth(width);
    background.setHeight(height);
    background.setProperties(properties);
    layer.call(background);
    return background;
  },
};

export default BackgroundUtil;
