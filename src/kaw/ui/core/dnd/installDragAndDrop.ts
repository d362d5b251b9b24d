/** Follows the drag events of the document, from the time that the first configuration is made. */
import type { ControlEvent } from '../../events/ControlEvent.ts';
import draggedElement from '../element/draggedElement.ts';
import { UIArea } from '../UIArea.ts';
import { DragSession } from './DragSession.ts';
import holdAround from './holdAround.ts';

let session: DragSession | undefined;

const steps: Record<string, ((event: ControlEvent) => void) | undefined> = {
  // neither comes during a drag, of whose end nothing tells when its node has left the document
  keydown: end,
  mousedown(event) {
    end();
    holdAround(event);
  },
  dragstart(event) {
    end();
    session = DragSession.start(event);
    draggedElement.set(session?.getDragControl());
  },
  dragenter: (event) => session?.moveOver(event),
  dragover: (event) => session?.moveOver(event),
  dragleave: (event) => session?.moveOut(event),
};

function installDragAndDrop(): void {
  if (!UIArea.aEventPreProcessors.includes(beforeControls)) {
    UIArea.aEventPreProcessors.push(beforeControls);
    UIArea.aEventPostProcessors.push(afterControls);
  }
}

export default installDragAndDrop;

function beforeControls(event: ControlEvent): void {
  steps[event.type]?.(event);
  if (session) {
    event.dragSession = session;
  }
}

/** A drop may take the dragged node out of the document, and then no "dragend" comes. */
function afterControls(event: ControlEvent): void {
  // by now, one whose entry has gone stands for another
  const dropped = draggedElement.get() && session;
  if (event.type === 'drop' || event.type === 'dragend') {
    end();
  }
  if (event.type === 'drop') {
    dropped?.drop(event);
  }
}

function end(): void {
  session?.leave();
  session = undefined;
  draggedElement.set(undefined);
}
