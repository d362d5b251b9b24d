import type { RendererInterface } from '../ui/core/rendering/RendererInterface.ts';
import type { ObjectHeader } from './ObjectHeader.ts';
import { ClassicLayout } from './objectHeader/ClassicLayout.ts';
import findStates, { type States } from './objectHeader/findStates.ts';
import renderResponsive from './objectHeader/renderResponsive.ts';

const ObjectHeaderRenderer = {
  apiVersion: 2,

  render(rm: RendererInterface, header: ObjectHeader): void {
    const states = findStates(header);
    cleanUpLeftOut(rm, header, states);
    if (header.getResponsive()) {
      renderResponsive(rm, header, states);
    } else {
      new ClassicLayout(rm, header, states).render();
    }
  },
};

export default ObjectHeaderRenderer;

/**
 * A child that is left out has the header rendered when it changes. This comes first, since it takes
 * the child's element, which the rendering removes.
 */
function cleanUpLeftOut(rm: RendererInterface, header: ObjectHeader, states: States): void {
  const shown = new Set<unknown>([
    ...states.attributes,
    ...states.statuses,
    ...header._getVisibleMarkers(),
  ]);
  const children = [
    ...header.getAttributes(),
    ...header.getStatuses(),
    ...header.getMarkers(),
    header.getFirstStatus(),
    header.getSecondStatus(),
  ];
  for (const child of children.filter((each) => !shown.has(each))) {
    rm.cleanupControlWithoutRendering(child);
  }
}
