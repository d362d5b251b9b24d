/** The one popup that shows hints, below the node that has the focus or the pointer. */
import Geometry from '../../dom/Geometry.ts';
import isDisplayed from '../../dom/isDisplayed.ts';
import { Popup } from '../Popup.ts';

/** Milliseconds until a hint appears, and until it comes back when its node has moved. */
const DELAY = 1000;

let popup: Popup | undefined;
let anchor: HTMLElement | undefined;
let opening: number | undefined;
let comingBack: number | undefined;

const HintPopup = {
  /** The offset is that of popups: two numbers of pixels. Nothing shows for a node out of sight. */
  show(text: string, node: HTMLElement, offset: string): void {
    if (!isInSight(node)) {
      return;
    }
    popup ??= createPopup();
    if (anchor !== node) {
      HintPopup.hide();
    }
    getContent(popup).firstElementChild!.textContent = text;
    if (!popup.isOpen()) {
      anchor = node;
      const { CenterTop, CenterBottom } = Popup.Dock;
      popup.open(DELAY, CenterTop, CenterBottom, node, offset, 'flipfit', follow);
    }
  },

  /** The focus or the pointer goes on to another node, perhaps inside the one that shows the hint. */
  leaveFor(next: Node | null | undefined): void {
    if (!next || !anchor?.contains(next)) {
      HintPopup.hide();
    }
  },

  hide(): void {
    clearTimeout(opening);
    clearTimeout(comingBack);
    popup?.close(0);
    anchor = undefined;
  },

  isShownFor(nodeId: string): boolean {
    return anchor?.id === nodeId;
  },
};

function createPopup(): Popup {
  const content = document.createElement('span');
  content.className = 'kawUiHintContainer';
  const text = document.createElement('div');
  text.className = 'kawUiHintText';
  content.append(text);

  return new Popup(content, false, false, false).setAnimations(
    (_root, duration, done) => {
      content.style.visibility = 'hidden';
      opening = window.setTimeout(() => {
        content.style.visibility = 'visible';
        done();
      }, Number(duration));
    },
    (_root, _duration, done) => done(),
  );
}

function getContent({ oContent }: Popup): HTMLElement {
  return oContent as HTMLElement;
}

/** Hides the hint while its node moves. */
function follow(): void {
  const { style } = getContent(popup!);
  style.visibility = 'hidden';
  clearTimeout(comingBack);
  comingBack = window.setTimeout(() => {
    if (anchor && isInSight(anchor)) {
      style.visibility = 'visible';
    }
  }, DELAY);
  popup!._applyPosition(popup!._oLastPosition!);
}

/** Displayed, and wholly inside the window. */
function isInSight(node: HTMLElement): boolean {
  const { x, y, width, height } = Geometry.boxOf(node);
  const { clientWidth, clientHeight } = document.documentElement;
  return (
    x >= 0 &&
    y >= 0 &&
    x + width <= (window.innerWidth || clientWidth) &&
    y + height <= (window.innerHeight || clientHeight) &&
    isDisplayed(node)
  );
}

export default HintPopup;
