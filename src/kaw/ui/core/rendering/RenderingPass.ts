/**
 * What the calls of one rendering pass share: both faces of a render manager, the one that writes
 * markup and the one that patches the document, work on the same record.
 */
import type { Control } from '../Control.ts';

/** What a control collects for the start tag that it is writing. */
export interface StyleRecord {
  /** Custom style classes of the control; its first element gets them. */
  aCustomStyleClasses?: string[] | undefined;
  aClasses?: string[] | undefined;
  /** Complete declarations: "width: 3em;" */
  aStyle?: string[] | undefined;
}

export class RenderingPass {
  /** Decided by the first control that is rendered. */
  mode: 'undecided' | 'markup' | 'patching' = 'undecided';
  /** Pieces of markup. */
  buffer: string[] = [];
  /** In the order of rendering. */
  renderedControls: Control[] = [];
  /** What the controls written as markup had in the document, with the ids at that time. */
  replacedElements = new Map<Element, string>();
  /** The root elements that controls with browser events had before they were written. */
  formerRoots = new Map<Control, Element | null>();
  /** One record for each control that is being rendered, above one for markup of nobody. */
  styleRecords: StyleRecord[] = [{}];
  /** Name of the element whose start tag is open. */
  openTag = '';
  /** The open start tag belongs to an element without content. */
  isVoid = false;
  /** Elements that are open. */
  depth = 0;
  /** The control that is written as markup within a patching pass, with all that it renders. */
  legacySubtreeId = '';
  /** Where `render` puts the control. */
  target: Element | null = null;
  /** Controls are rendered even if they are unchanged. */
  isComplete = false;
  /** What many controls of the pass need to know about one object. */
  facts = new Map<object, unknown>();

  getStyleRecord(): StyleRecord {
    return this.styleRecords.at(-1)!;
  }

  noteReplaced(element: Element | null): void {
    if (element) {
      this.replacedElements.set(element, element.id);
    }
  }

  reset(): void {
    Object.assign(this, new RenderingPass());
  }
}

export default RenderingPass;
