/*
 * Builds on the common list frame and adds one class to the outer element, named after the list's
 * background design.
 */
import type { RendererInterface } from '../ui/core/rendering/RendererInterface.ts';
import type { List } from './List.ts';
import ListBaseRenderer from './ListBaseRenderer.ts';

const ListRenderer = ListBaseRenderer.extend('kaw.m.ListRenderer', {
  renderContainerAttributes(rm: RendererInterface, list: List): void {
    rm.class(`kawMListBG${list.getBackgroundDesign()}`);
  },
});

export default ListRenderer;
