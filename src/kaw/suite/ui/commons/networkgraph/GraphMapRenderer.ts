/*
 * Builds a root element sized by the map, holding the title text and below it an empty content box
 * with an id derived from the map's.
 */
import type { RendererInterface } from '../../../../ui/core/rendering/RendererInterface.ts';
import type { GraphMap } from './GraphMap.ts';

const CLASS = 'kawSuiteUiCommonsNetworkGraphMap';

/** Writes the frame. The graph is drawn into it when that is ready. */
const GraphMapRenderer = {
  apiVersion: 2,

  render(rm: RendererInterface, map: GraphMap): void {
    rm.openStart('div', map).class(CLASS);
    rm.style('height', map.getHeight()).style('width', map.getWidth()).openEnd();
    rm.openStart('div').class(`${CLASS}Title`).openEnd();
    rm.openStart('span').class(`${CLASS}TitleText`).openEnd().text(map.getTitle());
    rm.close('span').close('div');
    rm.openStart('div', map.getId('content')).class(`${CLASS}Content`);
    // A percentage height needs a parent of definite height, so '100%' is given only when the map
    // has a height; an empty one is passed on unchanged.
    rm.style('height', map.getHeight() && '100%')
      .openEnd()
      .close('div');
    rm.close('div');
  },
};

export default GraphMapRenderer;
