import SketchElement from './sketch/SketchElement.ts';

/**
 * Where the new elements of a chart come from. That is the document, unless the chart is only wanted as
 * markup: then it is sketched, on elements that cost a small part of the document's.
 */

/** What both have of a document. */
export type ElementSource = Pick<Document, 'createElement' | 'createElementNS'>;

// This is the one place where a sketch passes for an element. The tests compare both ways for every chart type.
const sketches = SketchElement.source as unknown as ElementSource;
let isSketching = false;

const Surface = {
  current(): ElementSource {
    return isSketching ? sketches : document;
  },

  isSketch(): boolean {
    return isSketching;
  },

  /** Everything that a chart draws, it draws in here. A listener may draw another chart meanwhile. */
  draw(isSketch: boolean, steps: () => void): void {
    const outer = isSketching;

    isSketching = isSketch;
    try {
      steps();
    } finally {
      isSketching = outer;
    }
  },
};

export default Surface;
