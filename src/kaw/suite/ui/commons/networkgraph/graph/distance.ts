/** How much of a drawing can be made out at a size. The style sheets leave out what can't, and strengthen the rest. */

const CLASS = 'kawSuiteUiCommonsNetworkGraph';
/** Below this, details can't be read. */
const ZOOMED_OUT = 0.5;
/** Below this, nothing can be read: a node is a spot. */
const FROM_AFAR = 0.25;

const distance = {
  isZoomedOut(scale: number): boolean {
    return scale < ZOOMED_OUT;
  },

  /** Marks the picture, or a layer of the page that is shown with it. */
  mark(part: Element | null, scale: number): void {
    part?.classList.toggle(`${CLASS}ZoomedOut`, distance.isZoomedOut(scale));
    part?.classList.toggle(`${CLASS}FromAfar`, scale < FROM_AFAR);
  },
};

export default distance;
